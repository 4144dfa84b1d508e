/*
 * Tests when automated reports fall due and how they reach their recipients by mail. The first
 * tests call the time functions directly with fixed moments; the later ones open a whole shop,
 * mostly with a real mail server process beside it. There, a maker supplies the bytes of a report,
 * an ended shift, a test run or a restart sets off the sending, and the mails are read back from
 * the server one line at a time. What could not be sent is looked up in the "waiting" property,
 * and a restart on the same shop shows what was remembered.
 */
#include "mail/automatedreports.h"
#include "mail/localserver.h"
#include "records/reminders.h"
#include "testing/openshop.h"
#include "upkeep/posprofiles.h"
#include "upkeep/prefs.h"

// The texts carry no offset from UTC, so Qt reads them as local time.
static QDateTime at(const char *time) { return QDateTime::fromString(QLatin1String(time), Qt::ISODate); }

TEST(AutomatedReports, TakeCareOfEachMinuteOnce)
{
    struct Case
    {
        const char *what, *handled, *now;
        bool isDue; ///< the report of 09:00
    };
    // The span that counts excludes the handled moment and includes now: from 08:59 to 09:00 the
    // report is due, from 09:00 to 09:01 it is not. From 22:00 to 08:00 no 09:00 has passed, while
    // from 08:00 to 01:00 of the next day one has, although now reads earlier than 09:00. If now
    // lies before the handled moment, nothing is due.
    for (const Case &c : std::initializer_list<Case>{
             {"the minute before", "2027-01-05T08:58:00", "2027-01-05T08:59:00", false},
             {"its minute", "2027-01-05T08:59:00", "2027-01-05T09:00:00", true},
             {"the next one", "2027-01-05T09:00:00", "2027-01-05T09:01:00", false},
             {"after a sleep", "2027-01-05T08:10:00", "2027-01-05T11:20:00", true},
             {"after a night's sleep", "2027-01-04T22:00:00", "2027-01-05T08:00:00", false},
             {"after a sleep past midnight", "2027-01-05T08:00:00", "2027-01-06T01:00:00", true},
             {"again, with the clock put back", "2027-01-05T09:00:10", "2027-01-05T08:59:00", false},
             {"again, once that is over", "2027-01-05T09:00:10", "2027-01-05T09:00:00", false},
         })
        EXPECT_EQ(isDue(QTime(9, 0), at(c.handled), at(c.now)), c.isDue) << c.what;
    // A report without a valid time stays silent, even though a whole day has passed here.
    EXPECT_FALSE(isDue(QTime(), at("2027-01-04T09:00:00"), at("2027-01-05T09:00:00")));
}

TEST(AutomatedReports, MakeUpForTheLastDayOnce)
{
    const QDateTime now = at("2027-01-05T08:30:00");
    struct Case
    {
        const char *what, *stored;
        QTime time;
        bool isDue;
    };
    // The stored moment goes through handledUpTo before isDue sees it, as at a start. With 08:30
    // as now, a report of 21:00 that was last handled at 22:00 yesterday is done, but one of 23:00
    // is still owed. After sixteen days away the answer is still a single yes, so one report goes
    // out and not one for each day.
    for (const Case &c : std::initializer_list<Case>{
             {"due before the shop opened", "2027-01-04T22:00:00", QTime(8, 0), true},
             {"due in the night", "2027-01-04T22:00:00", QTime(23, 0), true},
             {"sent yesterday evening", "2027-01-04T22:00:00", QTime(21, 0), false},
             {"after holidays", "2026-12-20T22:00:00", QTime(21, 0), true},
             {"sent before the power failed", "2027-01-05T08:00:00", QTime(8, 0), false},
             {"not known, at the first start", "", QTime(8, 0), false},
             {"its minute at the first start", "", QTime(8, 30), true},
             {"by a clock that was a year ahead", "2028-01-05T08:30:00", QTime(8, 0), false},
         })
        EXPECT_EQ(isDue(c.time, handledUpTo(at(c.stored), now), now), c.isDue) << c.what;
}

TEST(AutomatedReports, AreDueOnceInANightThatHasAnHourTwice)
{
    // The guard reads the old zone when it is created, so it has to stand before the zone is
    // changed. Whether the variable was set is kept separately, because an unset one must not come
    // back as an empty one. Without this, later tests in the same process would run in Cairo's
    // time.
    const auto restore = qScopeGuard([zone = qgetenv("TZ"), isSet = qEnvironmentVariableIsSet("TZ")] {
        isSet ? qputenv("TZ", zone) : qunsetenv("TZ");
        tzset();
    });
    qputenv("TZ", "Africa/Cairo");
    // The C library remembers the zone, so a changed variable has to be announced to it.
    tzset();
    // At midnight of 31 October 2025 it was 23:00 again.
    QDateTime now = QDateTime(QDate(2025, 10, 30), QTime(22, 0)), handled = now;
    QStringList due;
    // The steps are real minutes, not readings of the clock: 90 of them lead from 22:00 to the
    // first 23:30, 150 to the second, and all 240 to 01:00.
    for (int minute = 0; minute < 4 * 60; ++minute) {
        now = now.addSecs(60);
        handled = handledUpTo(handled, now);
        if (isDue(QTime(23, 30), handled, now))
            due.append(now.toString(Qt::ISODate));
        // This has to follow the check. If handled were moved up to now before it, the minute
        // would count as done and 23:30 would never be due. The second 23:30 must not count as a
        // new one either, so handled may not simply follow the clock back.
        handled = laterOnTheWall(handled, now);
    }
    EXPECT_EQ(due, QStringList("2025-10-30T23:30:00"));
}

// Builds a report that isn't stored yet. The type is left at its default, which the tests use for
// daily reports; those for the end of a shift set it themselves.
static AutomatedReport reportTo(const QStringList &addresses)
{
    AutomatedReport report;
    report.title = "the owner's";
    // Two kinds, so making this report once calls the maker twice. The counts of `made` below rest
    // on that.
    report.reports = {ReportKind::NetProfit, ReportKind::ExpensesReport};
    for (const QString &address : addresses)
        report.recipients.append(AutomatedReportRecipient{"email", address});
    // A recipient by another channel is always there as well, and the mail server must never hear
    // of it.
    report.recipients.append(AutomatedReportRecipient{"whatsapp", "091"});
    return report;
}

/// The messages on the screen, the latest last.
static QStringList messages(const OpenShop &shop)
{
    QStringList texts;
    // Roles are numbers in the model, so the one for the text is found by its name.
    const int role = shop.messages.roleNames().key("message");
    for (int row = 0; row < shop.messages.rowCount(); ++row)
        texts.append(shop.messages.data(shop.messages.index(row), role).toString());
    return texts;
}

/// Closes the shop and signs in again, as the next start does.
static void restart(OpenShop &shop, const std::function<void()> &meanwhile = [] {})
{
    shop.session.openShop();
    ASSERT_TRUE(comes([&] { return shop.session.state() == Session::SignedOut; }));
    // Runs while nobody is signed in, so what it changes is in place before the next sign-in reads
    // it.
    meanwhile();
    signIn(shop.session);
}

TEST(AutomatedReports, AreSentToEachRecipient)
{
    OpenShop shop;
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    int made = 0;
    // Net profit gets some bytes and the other kind none, which shows that an empty report is not
    // attached.
    reports.setMaker([&](ReportKind kind) {
        ++made;
        return QtFuture::makeReadyFuture(kind == ReportKind::NetProfit ? QByteArray("profits") : QByteArray());
    });

    AutomatedReport atShiftEnd = reportTo({"one@example.com", "two@example.com"});
    atShiftEnd.type = AutomatedReportType::ShiftBased;
    AutomatedReport inactive = reportTo({"nobody@example.com"});
    inactive.type = AutomatedReportType::ShiftBased;
    inactive.isActive = false;
    AutomatedReport daily = reportTo({"nowhere"});
    daily.title = "daily";
    // The inactive report is stored first, so if it were sent by mistake, its mail would probably
    // be the first to be read below.
    shop.run([&](DatabaseService &db) {
        for (const AutomatedReport &report : {inactive, atShiftEnd, daily})
            insertRecord(db, report);
        return true;
    });
    RecordList &shifts = *shop.session.lists().list("shifts");
    QVariantMap shift = shifts.record({});
    // Saving a shift with an end date is what sets off the sending here. The other tests call
    // shiftEnded() themselves.
    shift.insert("endDate", toDateTimeText(QDateTime::currentDateTime()));
    shifts.save(shift).then([](const QVariantMap &) {});
    for (const char *address : {"one@example.com", "two@example.com"}) {
        const Json mail = server.line();
        // A mail names a single recipient, so the two don't learn of each other.
        EXPECT_EQ(mail["to"].toVariant().toStringList(), QStringList(address));
        EXPECT_EQ(mail["subject"].toVariant().toString(), "");
        EXPECT_EQ(mail["text"].toVariant().toString().trimmed(), qtTrId("automated_report_email_body"));
        const QVariantMap files = mail["files"].toVariant().toMap(); // the other report is empty
        ASSERT_EQ(files.size(), 1);
        EXPECT_TRUE(files.firstKey().startsWith("netProfit_"));
        EXPECT_EQ(files.first().toString(), "profits");
    }

    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    // Two kinds, made once, give 2. Making them for each recipient would give 4, and the inactive
    // or the daily report would add to the count too.
    EXPECT_EQ(made, 2) << "once for both recipients";

    // A test takes the daily ones as well, and one of them can't be sent.
    shop.messages.setDuration(60'000);
    reports.sendTest();
    EXPECT_TRUE(comes([&] { return messages(shop).join('\n').contains("nowhere"); }));
    EXPECT_TRUE(messages(shop).last().contains("daily"));
    // Leaves time for a wrong message of success to turn up before its absence is checked.
    QTest::qWait(50);
    EXPECT_FALSE(messages(shop).contains(qtTrId("Test reports sent!")));
}

TEST(AutomatedReports, GiveNobodyTheFiguresOfTheNextShop)
{
    OpenShop shop;
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    int made = 0;
    // The test holds this promise back, so it decides when the first kind is finished and can
    // change the shop before that.
    QPromise<QByteArray> first;
    first.start();
    reports.setMaker([&](ReportKind) {
        ++made;
        return first.future();
    });
    AutomatedReport report = reportTo({"one@example.com"});
    report.type = AutomatedReportType::ShiftBased;
    shop.run([&](DatabaseService &db) { return insertRecord(db, report); });
    shop.messages.setDuration(60'000);
    reports.shiftEnded();
    // The shop may change only after the making has begun, or the test would not catch a report
    // halfway. The second kind isn't asked for until the first is done, so the count stands at 1.
    ASSERT_TRUE(comes([&] { return made == 1; }));

    // Goes over to another shop while the first kind is still being made. The result has to come
    // after this, as it would from a slow report.
    shop.session.addPosProfile();
    first.addResult("profits");
    first.finish();
    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    EXPECT_EQ(made, 1) << "the other report would tell of another shop";
    EXPECT_TRUE(messages(shop).join('\n').contains(qtTrId("shop closed before sending")));
}

TEST(AutomatedReports, WaitForAServerThatIsOutOfReach)
{
    OpenShop shop;
    shop.messages.setDuration(60'000);
    Mailer &mailer = Mailer::of(shop.session);
    ASSERT_EQ(setAccount(mailer, accountAt(1), "pässword"), ""); // where none is
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    int made = 0;
    reports.setMaker([&](ReportKind) {
        ++made;
        return QtFuture::makeReadyFuture(QByteArray("profits"));
    });
    AutomatedReport report = reportTo({"one@example.com", "two@example.com"});
    report.type = AutomatedReportType::ShiftBased;
    // The stored record is taken back because it has the id under which the report is listed as
    // waiting.
    report = shop.run([&](DatabaseService &db) { return insertRecord(db, report); });
    reports.shiftEnded();
    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    EXPECT_EQ(reports.property("waiting").toMap().keys(), QStringList(report.id));
    // Two recipients and one cause give one message, not two.
    EXPECT_EQ(messages(shop).size(), 1);
    // Nothing is made while the server can't be reached, so no work is done for mails that can't
    // leave.
    EXPECT_EQ(made, 0);

    LocalServer server("good");
    // Saving an account that works is enough to send what waits; no shift ends a second time here.
    ASSERT_EQ(setAccount(mailer, accountAt(server.port), "pässword"), "");
    for (const char *address : {"one@example.com", "two@example.com"})
        EXPECT_EQ(server.line()["to"].toVariant().toStringList(), QStringList(address));
    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    EXPECT_EQ(reports.property("waiting").toMap(), QVariantMap());
    restart(shop);
    // A start sends again whatever is still noted as unsent, so half a second of silence shows
    // that the note was cleared.
    EXPECT_TRUE(server.line(500).isNull()) << "they went out twice";
}

TEST(AutomatedReports, StayDueWhileTheServerRefusesThem)
{
    OpenShop shop;
    shop.messages.setDuration(60'000);
    LocalServer server("good");
    Mailer &mailer = Mailer::of(shop.session);
    // Saving succeeds even with a wrong password, so the refusal shows only when a mail is sent.
    ASSERT_EQ(setAccount(mailer, accountAt(server.port), "wrong"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    reports.setMaker([](ReportKind) { return QtFuture::makeReadyFuture(QByteArray("profits")); });
    AutomatedReport both = reportTo({"soon@example.com", "one@example.com"}), other = reportTo({"two@example.com"});
    both.type = other.type = AutomatedReportType::ShiftBased;
    both = shop.run([&](DatabaseService &db) { return insertRecord(db, both); });
    other = shop.run([&](DatabaseService &db) { return insertRecord(db, other); });
    // Waits until the sending has come to rest, since the map may still change before that. It
    // holds the reason for each waiting report under its id.
    const auto waiting = [&] {
        EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
        return reports.property("waiting").toMap();
    };
    // Without a mail this gives an empty text, so a missing one fails the comparison and doesn't
    // crash the test.
    const auto next = [&] { return server.line()["to"].toVariant().toStringList().value(0); };

    reports.shiftEnded();
    const QString refused = qtTrId("login is refused");
    EXPECT_EQ(waiting(), QVariantMap({{both.id, refused}, {other.id, refused}}));
    EXPECT_EQ(messages(shop).size(), 1) << "servers shut out who tries a wrong password for each mail";

    ASSERT_EQ(setAccount(mailer, accountAt(server.port), "pässword"), "");
    // The right password gets both reports going again. The server puts off soon@ for now, which
    // holds up neither the second recipient of the same report nor the other report.
    EXPECT_EQ(next(), "one@example.com");
    EXPECT_EQ(next(), "two@example.com");
    // A report waits as long as one of its recipients lacks it, although one@ has it already.
    EXPECT_EQ(waiting().keys(), QStringList(both.id));

    restart(shop);
    // Only the recipient who is left gets a mail. If the whole report were repeated, one@ would
    // turn up too and the silence after the last restart would be broken.
    EXPECT_EQ(next(), "soon@example.com");
    EXPECT_EQ(waiting(), QVariantMap());
    restart(shop);
    EXPECT_TRUE(server.line(500).isNull()) << "it went out twice";
}

TEST(AutomatedReports, SurviveAPowerCut)
{
    OpenShop shop;
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    int made = 0;
    reports.setMaker([&](ReportKind) {
        ++made;
        return QtFuture::makeReadyFuture(QByteArray("profits"));
    });
    Prefs &prefs = shop.session.prefs();
    const QString id = shop.session.shopId(), key = "unsent reports " + id;
    EXPECT_TRUE(prefs.containsKey("automated reports " + id)) << "what is due after a first day that ends so is forgotten";

    AutomatedReport report = reportTo({"virus@example.com"}); // which the server looks at for a while
    report.type = AutomatedReportType::ShiftBased;
    report = shop.run([&](DatabaseService &db) { return insertRecord(db, report); });
    reports.shiftEnded();
    // Both kinds are made by now, so the mail can be handed over. The pause after it gives that
    // time to begin and to be noted.
    ASSERT_TRUE(comes([&] { return made == 2; }));
    QTest::qWait(200);
    // The note is copied while the server still looks at the mail, before an answer can clear it.
    const Json onItsWay = prefs.value(key);
    const Json mail = server.line();
    EXPECT_FALSE(mail.isNull());
    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    restart(shop);
    EXPECT_TRUE(server.line(500).isNull()) << "it has arrived";
    // Putting the copy back leaves the shop as a power cut in the middle of the sending would: the
    // mail has arrived, but the note says that it may not have.
    prefs.set(key, onItsWay);
    restart(shop);
    // The repeated mail has the id of the first one, so the two can be recognized as the same
    // mail.
    EXPECT_EQ(server.line()["id"], mail["id"]);
    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    prefs.set(key, Json::Array{report.id + " virus@example.com"}); // as older versions kept it
    restart(shop);
    EXPECT_FALSE(server.line().isNull());
}

TEST(AutomatedReports, ComeAgainAsTheSameMailWhenAConnectionBreaks)
{
    OpenShop shop;
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    // Two files of this size make a mail long enough to be cut off with a part of it delivered.
    reports.setMaker([](ReportKind) { return QtFuture::makeReadyFuture(QByteArray(20'000, 'x')); });
    AutomatedReport report = reportTo({"half@example.com", "whole@example.com"});
    report.type = AutomatedReportType::ShiftBased;
    report = shop.run([&](DatabaseService &db) { return insertRecord(db, report); });
    const auto waiting = [&] {
        EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
        return reports.property("waiting").toMap().keys();
    };

    reports.shiftEnded();
    const Json first = server.line(); // to whole@: of the other one, the server has a part
    EXPECT_EQ(waiting(), QStringList(report.id));
    restart(shop);
    // Both come again, whole@ too, although the server had already reported that mail. Having
    // arrived is not enough; without a confirmation it is repeated, under its old id.
    const Json half = server.line(), whole = server.line();
    EXPECT_EQ(half["to"].toVariant().toStringList(), QStringList("half@example.com"));
    EXPECT_EQ(whole["id"], first["id"]);
    // The id belongs to a mail and not to a report, so two recipients never share one.
    EXPECT_NE(half["id"], first["id"]);
    EXPECT_EQ(waiting(), QStringList());
    restart(shop);
    EXPECT_TRUE(server.line(500).isNull()) << "they went out once more";

    reports.shiftEnded();
    // The next shift brings new mails. With the old ids they could be taken for repeats and
    // dropped.
    EXPECT_NE(server.line()["id"], half["id"]);
    EXPECT_NE(server.line()["id"], whole["id"]);
}

TEST(AutomatedReports, AreGivenUpWhereAServerRefusesThemForGood)
{
    OpenShop shop;
    shop.messages.setDuration(60'000);
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    reports.setMaker([](ReportKind) { return QtFuture::makeReadyFuture(QByteArray("profits")); });
    AutomatedReport report = reportTo({"nobody@example.com"});
    report.type = AutomatedReportType::ShiftBased;
    report = shop.run([&](DatabaseService &db) { return insertRecord(db, report); });
    // Gives the reason that the report shows, or an empty text once it waits for nothing.
    const auto inTheRow = [&] {
        EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
        return reports.property("waiting").toMap().value(report.id).toString();
    };

    reports.shiftEnded();
    EXPECT_TRUE(inTheRow().contains("nobody@example.com"));
    EXPECT_EQ(messages(shop).size(), 1);
    restart(shop);
    // The reason outlives the restart, while the count of messages stays at 1 because no second
    // attempt has failed.
    EXPECT_TRUE(inTheRow().contains("nobody@example.com"));
    EXPECT_EQ(messages(shop).size(), 1) << "it was tried again";

    report.recipients = {AutomatedReportRecipient{"email", "somebody@example.com"}};
    shop.session.lists().list("automatedReports")->save(OpenShop::mapOf(report)).then([](const QVariantMap &) {});
    // New recipients clear the old refusal. The test waits for that, so that the next shift finds
    // the changed report and not the old one.
    EXPECT_TRUE(comes([&] { return inTheRow().isEmpty(); }));
    reports.shiftEnded();
    EXPECT_EQ(server.line()["to"].toVariant().toStringList(), QStringList("somebody@example.com"));
}

TEST(AutomatedReports, MakeUpForWhatARestartHasMissed)
{
    // The daily report below is set for 00:01, so before that minute today has no report that
    // could have been missed.
    if (QTime::currentTime() < QTime(0, 1))
        GTEST_SKIP() << "there is nothing to make up for yet";
    OpenShop shop;
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    reports.setMaker([](ReportKind) { return QtFuture::makeReadyFuture(QByteArray("profits")); });
    AutomatedReport daily = reportTo({"daily@example.com"});
    daily.scheduleTime = QTime(0, 1);
    AutomatedReport atShiftEnd = reportTo({"shift@example.com"});
    atShiftEnd.type = AutomatedReportType::ShiftBased;
    shop.run([&](DatabaseService &db) {
        insertRecord(db, daily);
        return insertRecord(db, atShiftEnd);
    });
    const auto next = [&] { return server.line()["to"].toVariant().toStringList().value(0); };

    restart(shop, [&] {
        // Midnight is noted as the last handled moment, so 00:01 lies after it and before now, as
        // if the shop had been shut since then.
        const QString midnight = QDate::currentDate().startOfDay().toString(Qt::ISODateWithMs);
        shop.session.prefs().set("automated reports " + shop.session.profiles().currentPos(), midnight);
    });
    reports.shiftEnded();
    // The daily report starts with the sign-in and the other with the shift, so either may arrive
    // first and a set is compared.
    EXPECT_EQ(QSet({next(), next()}), QSet<QString>({"daily@example.com", "shift@example.com"}));
    restart(shop);
    reports.shiftEnded();
    EXPECT_EQ(next(), "shift@example.com"); // the daily one has been sent
}

TEST(AutomatedReports, GiveNobodyWhatTheyMayNotSee)
{
    using enum PermissionKey;
    OpenShop shop;
    LocalServer server("good");
    ASSERT_EQ(setAccount(Mailer::of(shop.session), accountAt(server.port), "pässword"), "");
    AutomatedReports &reports = AutomatedReports::of(shop.session);
    reports.setMaker([](ReportKind) { return QtFuture::makeReadyFuture(QByteArray("figures")); });
    const auto saved = [&](const AutomatedReport &report) {
        // An empty error means success, so a question mark stands for no answer yet.
        QString error = "?";
        outcomeOf(shop.session.lists().list("automatedReports")->save(OpenShop::mapOf(report))).then([&](const auto &outcome) {
            error = outcome.error;
        });
        EXPECT_TRUE(comes([&] { return error != "?"; }));
        return error;
    };
    // The first report has net profit in it and the second is cut down to expenses, so the
    // cashier's rights below cover the second but not the first.
    AutomatedReport profits = reportTo({"owner@example.com"}), expenses = reportTo({"cashier@example.com"});
    profits.type = AutomatedReportType::ShiftBased;
    expenses.reports = {ReportKind::ExpensesReport};
    EXPECT_EQ(saved(profits), "");
    shop.messages.setDuration(60'000);

    shop.signInCashier({canAddAutomatedReports, canEditAutomatedReports, canShowReports, canShowExpensesReports, canShowExpensesValue,
                        canShowProfitsReports}); // but no costs
    // The right to see profit reports is not enough, since costs can be worked out from net
    // profit. The error names the kind that is in the way.
    EXPECT_TRUE(saved(profits).contains(qtTrId("netProfit")));
    EXPECT_EQ(saved(expenses), "");
    // A test run goes by the rights of whoever is signed in: the owner's report is left out and
    // the cashier's own is sent.
    reports.sendTest();
    EXPECT_EQ(server.line()["to"].toVariant().toStringList(), QStringList("cashier@example.com"));
    EXPECT_TRUE(comes([&] { return messages(shop).join('\n').contains(qtTrId("netProfit")); })); // and says what was left out

    Mailer &mailer = Mailer::of(shop.session);
    const MailAccount before = mailer.account();
    mailer.save({{"host", "thief.example.com"}, {"user", "shop@example.com"}});
    EXPECT_TRUE(comes([&] { return messages(shop).contains(qtTrId("no right to change the mail server")); }));
    // The refusal must leave the old account whole, or the mails and the password would go to a
    // host that the cashier chose.
    EXPECT_EQ(mailer.account(), before);

    EXPECT_TRUE(comes([&] { return !reports.isSending(); }));
    reports.shiftEnded(); // which asks nobody
    // The owner's report goes out at the end of a shift although the cashier is still signed in.
    EXPECT_EQ(server.line()["to"].toVariant().toStringList(), QStringList("owner@example.com"));
}
