import Talvoro.Ui

/// How loud each of the short sounds is.
FormTab {
    title: qsTrId("Sounds")
    icon: "speaker-high"

    Section { wide: true; title: qsTrId("Sound Settings") }
    FormVolume { key: "notificationSounds"; cue: SoundCues.Notify; name: qsTrId("notify") }
    FormVolume { key: "infoSounds"; cue: SoundCues.Info; name: qsTrId("info") }
    FormVolume { key: "successSounds"; cue: SoundCues.Success; name: qsTrId("success") }
    FormVolume { key: "warningSounds"; cue: SoundCues.Warning; name: qsTrId("warning") }
    FormVolume { key: "errorSounds"; cue: SoundCues.Error; name: qsTrId("error") }
    FormVolume { key: "dangerousSounds"; cue: SoundCues.Danger; name: qsTrId("danger") }
}
