/*
 * Fills records with made-up values and sends them through the database and JSON, to find what
 * gets lost on the way. Sampler walks the fields of a record, and its fill overloads choose a
 * value by the kind of field, inserting the records it refers to first. expectToComeBack takes one
 * kind through its steps in a fixed order, each relying on the rows the step before has left.
 * expectAllToComeBack does this for several kinds with one database and one sampler.
 */
#pragma once
#include "data/writerecords.h"
#include "records/catalogue.h"
#include "records/shop.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

/// Makes records in which every field says something.
class Sampler
{
public:
    explicit Sampler(DatabaseService &db) : m_db(db) {}

    template <HasFields Record> Record make()
    {
        Record record;
        forEachField<Record>([&](const auto &field) {
            // The two fields left out keep their defaults: a record to be inserted has no id of
            // its own yet and is not deleted.
            if (qstrcmp(field.key, "id") != 0 && qstrcmp(field.key, "deletedAt") != 0)
                fill(field, record.*field.member);
        });
        // The default price has to be one of the item's own prices, not another sample.
        if constexpr (std::is_same_v<Record, Item>)
            record.defaultSalePrice = record.salePriceList.last();
        return record;
    }

private:
    // Takes the fields for which no overload below is more specialised.
    template <class F, class Value> void fill(const F &, Value &value) { sample(value); }
    template <class R> void fill(const Field<R, QString> &field, QString &value)
    {
        sample(value);
        if (field.use & IdText)
            value = generateObjectId();
        if (field.use & MediaPath)
            value = m_db.dataFolder() + "/Pictures/" + value;
    }
    template <class R> void fill(const Rows<R, QStringList> &field, QStringList &values)
    {
        sample(values);
        if (field.use & MediaPath)
            for (QString &value : values)
                value.prepend(m_db.dataFolder() + "/Pictures/");
    }
    template <class R, class Value> void fill(const Reference<R, Value> &field, Value &value)
    {
        using Other = typename Referenced<Value>::Record;
        // A kind that refers to itself would make parents without end, so the parent gets a title
        // only. A reference to an ItemPrice stays empty here; make sets the one of an Item.
        if constexpr (std::is_same_v<Other, R>) {
            Other parent;
            sample(parent.title);
            value = insertRecord(m_db, parent);
        } else if constexpr (!std::is_same_v<Other, ItemPrice>) {
            // An owned record is stored along with its owner; any other must be in the database
            // before it can be referred to.
            value = field.use & Owned ? make<Other>() : insertRecord(m_db, make<Other>());
        }
    }

    void sample(QString &value) { value = QStringLiteral("نص %1").arg(++m_count); }
    void sample(bool &value) { value = !value; }
    void sample(int &value) { value = ++m_count; }
    // Larger than an int can hold, so a value cut to 32 bits on the way shows up.
    void sample(qint64 &value) { value = 0xFF00'0000 + ++m_count; }
    // A quarter is exact in binary, so the value can be compared for equality.
    void sample(double &value) { value = ++m_count + 0.25; }
    // A leap day shortly before midnight, with milliseconds: two seconds more give 1 March,
    // 00:00:00.007.
    void sample(QDateTime &value) { value = QDateTime(QDate(2024, 2, 29), QTime(23, 59, 58, 7)).addSecs(++m_count); }
    void sample(QTime &value) { value = QTime(7, 5); }
    void sample(Json &value) { value.set("route", "/clients"); }
    template <HasEnumTexts E> void sample(E &value) { value = E(EnumTexts<E>::texts.size() - 1); }
    template <class E> void sample(EnumSet<E> &value) { value = {E(0), E(EnumSet<E>::valueCount - 1)}; }
    template <HasFields T> void sample(T &value) { value = make<T>(); }
    template <class T> void sample(std::optional<T> &value) { sample(value.emplace()); }
    template <class T> void sample(Maybe<T> &value) { value = make<T>(); }
    template <class T> void sample(QList<T> &values)
    {
        sample(values.emplaceBack());
        // Two entries show whether order and number are kept. Enums get one, since sample would
        // give the same value twice.
        if constexpr (!HasEnumTexts<T>)
            sample(values.emplaceBack());
    }

    DatabaseService &m_db;
    // Shared by all samples, so that texts and numbers differ from field to field and record to
    // record.
    int m_count = 0;
};

/// Writes, reads, exports, deletes, restores and changes a record of the kind. What one side forgets shows up here: a field,
/// a column, a list.
template <class Record> void expectToComeBack(DatabaseService &db, Sampler &sampler)
{
    SCOPED_TRACE(Record::table);
    const Record written = insertRecord(db, sampler.make<Record>());
    const std::optional<Record> stored = readBack(db, written);
    ASSERT_TRUE(stored);
    EXPECT_EQ(*stored, written);

    const Record read = fromJson<Record>(Json::parse(toJson(*stored).toText()));
    EXPECT_EQ(read, *stored);

    // Older versions deleted what others name. Those can be read, shown in a form and saved even so.
    db.execute("SAVEPOINT whole");
    // The record's own table is spared, because the record is read again below.
    for (const char *named : {"Clients", "ClientsCategory", "Countries", "ExpensesCategory", "FundAccounts", "Inventories", "ItemGroup",
                              "Languages", "PaymentMethods", "Prices", "PrintStations", "Roles", "Units", "Users"})
        if (qstrcmp(named, Record::table) != 0)
            db.execute(QByteArray("DELETE FROM ") + named);
    const std::optional<Record> left = readById<Record>(db, written.id);
    ASSERT_TRUE(left);
    EXPECT_EQ(fromJson<Record>(Json::parse(toJson(*left).toText())), *left);
    // ROLLBACK TO brings the rows back but leaves the savepoint open; RELEASE ends it.
    db.execute("ROLLBACK TO whole");
    db.execute("RELEASE whole");

    // Nothing of a deleted record is left to clash with, and everything of it is written again.
    deleteRecord<Record>(db, written.id);
    insertRecord(db, read);
    EXPECT_EQ(readBack(db, written), stored);

    // New values for every field: its own row is deleted so that nothing clashes, then it takes
    // the id of the first record, and with it the fields that may be written only once.
    Record changed = insertRecord(db, sampler.make<Record>());
    deleteRecord<Record>(db, changed.id);
    changed.id = written.id;
    forEachField<Record>([&](const auto &field) {
        if (field.use & WriteOnce)
            changed.*field.member = written.*field.member;
    });
    if constexpr (!std::is_same_v<Record, Item>) // its old prices stay in the list
        EXPECT_EQ(updateRecord(db, changed), changed);

    QStringList known, columns;
    forEachColumn<Record>([&](const auto &field) { known.append(QString::fromLatin1(field.column)); });
    Statement column = db.selectWithArguments("SELECT name FROM pragma_table_info(?)", QString::fromLatin1(Record::table));
    while (column.next())
        columns.append(column.text(0));
    columns.removeOne("password"); // no record carries it
    known.sort();
    columns.sort();
    // Equal both ways: a column without a field fails as well as a field without a column.
    EXPECT_EQ(known, columns);
}

template <class... Records> void expectAllToComeBack()
{
    DatabaseService db({}, "/data");
    Sampler sampler(db);
    (expectToComeBack<Records>(db, sampler), ...);
}
