import Talvoro.Ui

/// How loud each of the short sounds is.
FormTab {
    title: qsTrId("Sounds")
    icon: "speaker-high"

    Section { wide: true; title: qsTrId("Sound Settings") }
    FormVolume { key: "notificationSounds"; cue: SoundCues.Notify; name: qsTrId("sound when notify") }
    FormVolume { key: "infoSounds"; cue: SoundCues.Info; name: qsTrId("sound when info") }
    FormVolume { key: "successSounds"; cue: SoundCues.Success; name: qsTrId("sound when success") }
    FormVolume { key: "warningSounds"; cue: SoundCues.Warning; name: qsTrId("sound when warning") }
    FormVolume { key: "errorSounds"; cue: SoundCues.Error; name: qsTrId("sound when error") }
    FormVolume { key: "dangerousSounds"; cue: SoundCues.Danger; name: qsTrId("sound when danger") }
}
