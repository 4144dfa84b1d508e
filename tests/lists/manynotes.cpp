#include "lists/pagedlist.h"
#include "records/namedrecords.h"
#include "session/recordlists.h"
#include "testing/shopuitest.h"
#include "ui/deletions.h"
#include <QtQuickTest>

/// A shop with a list of 100,000 notes, `Session.lists.notes`: "note 00000" to "note 99999".
class ManyNotesSetup : public ShopTestSetup
{
    Q_OBJECT
public slots:
    void applicationAvailable() override
    {
        ShopTestSetup::applicationAvailable();
        m_session->worker()
            .runOnDatabaseWorker([](DatabaseService &db) {
                db.execute("WITH RECURSIVE numbers(n) AS (SELECT 0 UNION ALL SELECT n + 1 FROM numbers WHERE n < 99999) "
                           "INSERT INTO KitchenNotes (id, value) SELECT printf('%024x', n), printf('note %05d', n) FROM numbers");
            })
            .waitForFinished();
        const auto file = [](const char *name) { return QUrl::fromLocalFile(QStringLiteral(SOURCE_FOLDER) + QLatin1String(name)); };
        RecordList *notes = m_session->lists().add(
            "notes", new PagedList(m_session->repository<Repository<KitchenNote>>(), {.titleField = "value",
                                                                                      .translated = false,
                                                                                      .addRight = "canAddUnits",
                                                                                      .editRight = "canEditUnits",
                                                                                      .deleteRight = "canDeleteUnits",
                                                                                      .emptyText = "no units found",
                                                                                      .viewTypes = {"list", "grid", "table"},
                                                                                      .form = file("/NoteForm.qml"),
                                                                                      .table = file("/NotesTable.qml")}));
        askBeforeDeletions(*notes);
    }
};

QUICK_TEST_MAIN_WITH_SETUP(lists, ManyNotesSetup)
#include "manynotes.moc"
