/*
 * Registers the lists of smart scales and label scales, with their rights, texts and form pages.
 * Smart scales are a plain table, whose removals are watched so that the settings don't go on
 * naming a deleted scale as the default. Label scales need a list class of their own, because
 * their forms work on the parts of the pattern.
 */
#include "scales/scalesfeature.h"
#include "base/flow.h"
#include "scales/labelscaleslist.h"
#include "session/recordlists.h"

/// The till must not look for a scale that is gone.
static QCoro::Task<> forgetDefaultScale(Session &session, QStringList gone)
{
    // A copy, changed and then saved as a whole; the session's own settings are not touched here.
    Settings settings = session.settings();
    // Settings are saved only when the default scale itself is among those removed.
    if (!gone.contains(settings.defaultSmartScale))
        co_return;
    settings.defaultSmartScale.clear();
    co_await session.saveSettings(settings);
}

void addScalesFeature(RecordLists &lists)
{
    Session &session = lists.session();
    RecordList *smart = lists.addTable<SmartScale>("smartScales", {.titleField = "name",
                                                                   .translated = false,
                                                                   .addRight = "canAddSmartScales",
                                                                   .editRight = "canEditSmartScales",
                                                                   .deleteRight = "canDeleteSmartScales",
                                                                   .showRight = "canShowSmartScales",
                                                                   .emptyText = QT_TRID_NOOP("no smart_scales found"),
                                                                   .form = pageUrl("Scales/SmartScaleForm")});
    // With the session as context the connection ends when either side is destroyed, so the lambda
    // can't run with a dead session. The coroutine takes the ids by value and so has its own copy,
    // whatever becomes of the signal's argument.
    QObject::connect(smart, &RecordList::removed, &session,
                     [&session](const QStringList &ids) { launch(forgetDefaultScale(session, ids)); });
    // The keys match those of the plain table above, with a `row` page added for how a label scale
    // is shown in the list.
    lists.add("labelScales",
              new LabelScalesList(session.repository<Repository<LabelScale>>(), {.titleField = "name",
                                                                                 .translated = false,
                                                                                 .addRight = "canAddLabelScales",
                                                                                 .editRight = "canEditLabelScales",
                                                                                 .deleteRight = "canDeleteLabelScales",
                                                                                 .showRight = "canShowLabelScales",
                                                                                 .emptyText = QT_TRID_NOOP("no label_scales found"),
                                                                                 .form = pageUrl("Scales/LabelScaleForm"),
                                                                                 .row = pageUrl("Scales/LabelScaleRow")}));
}
