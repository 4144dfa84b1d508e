/*
 * Opens a file of items, JSON or a table, and hands out its items as functions that give the JSON
 * of one item when called. The constructor goes through the whole file: of JSON it only notes
 * where each element of the outer array lies, while the rows of a table are kept in memory.
 * `textsOf` then makes the functions for the numbers asked for. They hold their own data, so they
 * can be called without this object. A row becomes a map with the keys of an export, so both kinds
 * of file can be read alike afterwards.
 */
#include "items/itemsfile.h"
#include "base/files.h"
#include "base/numbers.h"
#include <QStringDecoder>

static constexpr qint64 blockSize = 1 << 20;

static Failure wrongEncoding() { return Failure(QStringLiteral("file is not UTF-8")); }

ItemsFile::ItemsFile(const QString &path) : m_file(path), m_isTable(path.endsWith(QLatin1String(".csv")))
{
    if (!m_isTable && !path.endsWith(QLatin1String(".json")))
        throw Failure(QStringLiteral("Unsupported file type"));
    if (!m_file.open(QIODevice::ReadOnly | QIODevice::Unbuffered)) // each place is read once, whole
        throw pathFailure("file cannot be read", path, m_file.errorString());
    m_isTable ? readRows() : findItems();
}

/// Notes where the elements of the array lie, and reads the file once to its end before anything is taken from it.
void ItemsFile::findItems()
{
    const auto refuse = [] { throw Failure(QStringLiteral("no items file")); };
    int depth = 0, following = 0; // bytes of a letter that are still to come
    bool inText = false, isEscaped = false, isOver = false;
    qint64 start = -1;
    // The state is kept outside this loop, so a text or a letter may go on from one block into the
    // next. `at` counts through all blocks.
    for (qint64 at = 0; !m_file.atEnd();) {
        const QByteArray block = m_file.read(blockSize);
        if (m_file.error() != QFileDevice::NoError)
            throw pathFailure("file cannot be read", m_file.fileName(), m_file.errorString());
        for (const char c : block) {
            const qint64 place = at++;
            if (const uchar byte = uchar(c); byte >= 0x80 || following > 0) {
                // Within a letter only bytes of the form 10xxxxxx may follow. A first byte below
                // C2 would be a needlessly long form, and one above F4 lies beyond Unicode.
                if (following > 0 ? (byte & 0xC0) != 0x80 : byte < 0xC2 || byte > 0xF4)
                    throw wrongEncoding();
                // For "€", E2 82 AC, this goes to 2, then 1, then 0.
                following = following > 0 ? following - 1 : byte < 0xE0 ? 1 : byte < 0xF0 ? 2 : 3;
            }
            if (inText) {
                inText = isEscaped || c != '"';
                isEscaped = !isEscaped && c == '\\';
                continue;
            }
            // Blanks between values are skipped, and so is a byte order mark in the first three
            // bytes.
            if (c == ' ' || c == '\n' || c == '\r' || c == '\t' || (place < 3 && depth == 0 && "\xEF\xBB\xBF"[place] == c))
                continue;
            // Refusing here also keeps a closing bracket from taking the depth below 0.
            if (isOver || (depth == 0 && c != '['))
                refuse();
            const bool closes = c == ']' || c == '}';
            // Only commas at depth 1 separate items. In [{"a":1},{}] the comma at 8 ends the item
            // that began at 1, which gives start 1 and length 7; the bracket at 11 ends the second
            // one, with start 9 and length 2.
            if (depth == 1 && start >= 0 && (c == ',' || closes)) {
                m_items.append({start, place - start});
                start = -1;
            } else if (depth == 1 && start < 0 && c != ',' && !closes) {
                start = place;
            }
            inText = c == '"';
            depth += c == '[' || c == '{' ? 1 : closes ? -1 : 0;
            isOver = depth == 0;
        }
    }
    // An empty file, or one that was cut off, never gets back to depth 0.
    if (!isOver)
        refuse();
}

/// The first comma, semicolon or tab separates all fields. Quotes stand around what holds one, doubled inside; elsewhere they are text.
static QList<QStringList> parseTable(const QString &text)
{
    QList<QStringList> rows;
    QStringList row;
    QString field, separators = QStringLiteral(",;\t");
    bool isQuoted = false;
    const auto endField = [&] { row.append(std::exchange(field, QLatin1String(""))); };
    const auto endRow = [&] {
        endField();
        if (!row.join(QString()).isEmpty()) // spreadsheets write separators for rows that were emptied
            rows.append(row);
        row.clear();
    };
    for (qsizetype i = 0; i < text.size(); ++i) {
        const QChar c = text[i];
        if (isQuoted) {
            if (c != u'"')
                field += c;
            else if (i + 1 < text.size() && text[i + 1] == u'"')
                field += text[++i];
            else
                isQuoted = false;
        } else if (c == u'"' && field.isEmpty()) {
            isQuoted = true;
        } else if (separators.contains(c)) {
            // From here on only this one separates: after "Name;Price" the comma in "1,50" is part
            // of the field. Those within quotes don't get this far.
            separators = c;
            endField();
        } else if (c == u'\n') {
            endRow();
        } else if (c != u'\r' || (i + 1 < text.size() && text[i + 1] != u'\n')) {
            // A carriage return is dropped before a line feed and at the end of the text;
            // elsewhere it belongs to the field.
            field += c;
        }
    }
    // Ends a last row that has no line feed. If there was one, this row is empty and is dropped.
    endRow();
    return rows;
}

void ItemsFile::readRows()
{
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = decoder(readFile(m_file.fileName()));
    // UTF-16 without a mark can pass as UTF-8 when its letters are ASCII, but then it has a zero
    // beside each of them.
    if (decoder.hasError() || text.contains(QChar(0)))
        throw wrongEncoding();
    m_rows = parseTable(text);
    // The headings leave the list, so number 0 is the first row below them.
    if (!m_rows.isEmpty())
        m_columns = m_rows.takeFirst();
}

// To be asked before rows are converted: `itemOfRow` takes cells of required columns by the index
// of their heading, which is -1 if there is none.
std::optional<Failure> ItemsFile::problem() const
{
    QStringList missing;
    for (const char *name : {"Name", "ProductGroup", "MeasurementUnit", "Description", "Price"})
        if (m_isTable && !m_columns.contains(QLatin1String(name)))
            missing.append(QLatin1String(name));
    if (missing.isEmpty())
        return {};
    return Failure({Failure::key(QStringLiteral("column is missing")),
                    Failure::fixed(QStringLiteral(" (%1). ").arg(missing.join(QStringLiteral(", ")))),
                    Failure::key(QStringLiteral("columns of a table"))});
}

/// A row of the table as the map that an export makes of an item. What has no column or an empty cell isn't in it, and an amount that
/// can't be read stays a text. A price that names no list lies in the shop's own.
static Json itemOfRow(const QStringList &columns, const QStringList &row)
{
    const auto value = [&](const char *name) {
        const qsizetype column = columns.indexOf(QLatin1String(name));
        // The row is shorter than the headings, so this cell is missing altogether and not just
        // empty.
        if (column >= row.size())
            throw Failure(
                {Failure::key(QStringLiteral("column is missing")), Failure::fixed(QStringLiteral(" (%1)").arg(QLatin1String(name)))});
        return row[column];
    };
    // value() gives an empty text for any index outside the row, also for the -1 of a column that
    // doesn't exist.
    const auto optional = [&](const char *name) { return row.value(columns.indexOf(QLatin1String(name))); };
    const auto amount = [&](const char *name) -> Json {
        const QString text = optional(name).trimmed();
        const std::optional<double> number = parseDecimal(text);
        return text.isEmpty() ? Json() : number ? Json(*number) : Json(text);
    };
    const auto named = [](const char *key, const QString &text) {
        const QString name = text.trimmed();
        return name.isEmpty() ? Json() : Json(Json::Object{{QString::fromLatin1(key), name}});
    };
    Json::Object item{{QStringLiteral("name"), value("Name").trimmed()}};
    const auto say = [&](const char *key, const Json &what) {
        if (!what.isNull())
            item.emplace_back(QString::fromLatin1(key), what);
    };
    // The group is named by its title and the unit by its name, the keys by which
    // `ImportRelations` looks for them.
    say("group", named("title", value("ProductGroup")));
    say("unit", named("name", value("MeasurementUnit")));
    if (const QString description = value("Description"); !description.isEmpty())
        say("description", description);
    say("costPrice", amount("Cost"));
    if (const Json price = amount("Price"); !price.isNull())
        item.emplace_back(QStringLiteral("salePriceList"), Json::Array{Json::Object{{QStringLiteral("value"), price}}});

    Json::Array codes;
    // "123| 456 ||null" gives the codes 123 and 456.
    for (const QString &code : optional("Barcode").split(u'|'))
        if (const QString trimmed = code.trimmed(); !trimmed.isEmpty() && trimmed != QLatin1String("null"))
            codes.push_back(trimmed);
    item.emplace_back(QStringLiteral("codes"), codes);

    const auto addFlag = [&](const char *key, std::initializer_list<const char *> names) {
        const auto isFilled = [&](const char *name) { return !optional(name).isEmpty(); };
        const auto isSet = [&](const char *name) { return optional(name) == u'1'; };
        // The flag is left out if all its cells are empty, which differs from false. With "0" and
        // "1" in the two columns of `editOnSelection` it is true.
        if (std::any_of(names.begin(), names.end(), isFilled))
            item.emplace_back(QString::fromLatin1(key), std::any_of(names.begin(), names.end(), isSet));
    };
    addFlag("isService", {"IsService"});
    addFlag("isActive", {"IsEnabled"});
    addFlag("editOnSelection", {"IsPriceChangeAllowed", "IsUsingDefaultQuantity"});
    return item;
}

QList<ItemsFile::Text> ItemsFile::textsOf(const QList<int> &numbers)
{
    QList<Text> texts;
    if (!m_rows.isEmpty()) {
        for (const int number : numbers)
            texts.append([columns = m_columns, row = m_rows[number]] { return itemOfRow(columns, row); });
        return texts;
    }
    // The numbers have to ascend here, because `end` follows the last one taken, and an item
    // further ahead in the file would pull it back.
    for (qsizetype next = 0; next < numbers.size();) { // neighbours are read at one go
        const qint64 start = m_items[numbers[next]].start;
        qint64 end = start;
        qsizetype last = next;
        // The first round compares `start` with itself, so at least one item is taken. Items at 1
        // with length 7 and at 9 with length 2 are 1 byte apart, so one read of 10 bytes brings
        // both.
        for (; last < numbers.size() && m_items[numbers[last]].start - end < 100; ++last)
            end = m_items[numbers[last]].start + m_items[numbers[last]].length;
        const QByteArray block = m_file.seek(start) ? m_file.read(end - start) : QByteArray();
        // Catches a failed seek as well as a file that has become shorter since its places were
        // noted.
        if (block.size() != end - start)
            throw pathFailure("file cannot be read", m_file.fileName(), m_file.errorString());
        for (; next < last; ++next)
            texts.append([block, slice = m_items[numbers[next]], start] {
                // fromRawData doesn't copy, so the bytes must outlive the parsing; the block that
                // the function holds sees to that. An item at 9 in a block that starts at 1 is
                // found at 8.
                return Json::parse(QByteArray::fromRawData(block.constData() + slice.start - start, slice.length));
            });
    }
    return texts;
}
