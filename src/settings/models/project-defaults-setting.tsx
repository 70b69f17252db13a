import { SettingsGroup } from '#src/forms/setting-rows/settings-group.tsx'
import { savePreferences, usePreferences } from '#src/host/preferences/preferences.ts'
import { ProjectModelSettings } from '#src/models/settings/project-model-settings.tsx'
import type { ShownModel } from '#src/models/shown-model.ts'

type ProjectDefaultsSettingProps = { readonly models: readonly ShownModel[] }

/** What the person's next projects start with. */
export function ProjectDefaultsSetting({ models }: ProjectDefaultsSettingProps) {
  const { projectDefaults } = usePreferences()
  const { coordinator, threads, effort } = projectDefaults
  return (
    <SettingsGroup
      id="project-defaults"
      title="Defaults for new projects"
      description="What a project you make starts with. You can change each one in its own settings."
    >
      <ProjectModelSettings
        note="Projects you already made keep their models."
        models={{
          options: models,
          coordinator,
          threads,
          effort,
          onSave: async (step, model) => savePreferences({ projectDefaults: { ...projectDefaults, [step]: model } }),
          onSaveEffort: async (step, chosen) =>
            savePreferences({ projectDefaults: { ...projectDefaults, effort: { ...effort, [step]: chosen } } }),
        }}
      />
    </SettingsGroup>
  )
}
