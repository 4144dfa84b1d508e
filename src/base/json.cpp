#include "base/json.h"
#include "base/datetimetext.h"
#include "base/failure.h"
#include "base/numbers.h"
#include <QStringDecoder>
#include <algorithm>
#include <cmath>

namespace {

class Reader
{
public:
    explicit Reader(QStringView text) : m_text(text) {}

    Json document()
    {
        const Json result = value(0);
        skipBlanks();
        if (m_at != m_text.size())
            fail();
        return result;
    }

private:
    [[noreturn]] void fail() const
    {
        throw Failure({Failure::key(QStringLiteral("Invalid JSON")), Failure::fixed(QStringLiteral(" (%1)").arg(m_at))});
    }
    QChar peek() const { return m_at < m_text.size() ? m_text[m_at] : QChar(); }
    void skipBlanks()
    {
        while (m_at < m_text.size() && (m_text[m_at] == u' ' || m_text[m_at] == u'\n' || m_text[m_at] == u'\r' || m_text[m_at] == u'\t'))
            ++m_at;
    }
    void expect(QChar c)
    {
        if (peek() != c || m_at >= m_text.size())
            fail();
        ++m_at;
    }
    /// Steps over a separator; false when the closing bracket came instead.
    bool another(QChar close)
    {
        skipBlanks();
        if (peek() == close) {
            ++m_at;
            return false;
        }
        expect(u',');
        return true;
    }

    Json value(int depth)
    {
        if (depth > 512)
            fail();
        skipBlanks();
        switch (peek().unicode()) {
        case u'{': {
            ++m_at;
            Json result{Json::Object{}};
            skipBlanks();
            if (peek() == u'}') {
                ++m_at;
                return result;
            }
            do {
                skipBlanks();
                const QString key = text();
                skipBlanks();
                expect(u':');
                result.set(key, value(depth + 1));
            } while (another(u'}'));
            return result;
        }
        case u'[': {
            ++m_at;
            Json::Array result;
            skipBlanks();
            if (peek() == u']') {
                ++m_at;
                return result;
            }
            do
                result.push_back(value(depth + 1));
            while (another(u']'));
            return result;
        }
        case u'"': return text();
        case u't': return word(u"true", true);
        case u'f': return word(u"false", false);
        case u'n': return word(u"null", nullptr);
        default: return number();
        }
    }

    Json word(QStringView text, Json meaning)
    {
        if (!m_text.sliced(m_at).startsWith(text))
            fail();
        m_at += text.size();
        return meaning;
    }

    Json number()
    {
        const qsizetype start = m_at;
        const auto digits = [&] {
            const qsizetype first = m_at;
            while (peek() >= u'0' && peek() <= u'9')
                ++m_at;
            if (m_at == first)
                fail();
        };
        if (peek() == u'-')
            ++m_at;
        if (peek() == u'0')
            ++m_at;
        else
            digits();
        bool real = false;
        if (peek() == u'.') {
            real = true;
            ++m_at;
            digits();
        }
        if (peek() == u'e' || peek() == u'E') {
            real = true;
            ++m_at;
            if (peek() == u'+' || peek() == u'-')
                ++m_at;
            digits();
        }
        const QStringView text = m_text.sliced(start, m_at - start);
        if (!real) {
            bool fits = false;
            const qint64 whole = text.toLongLong(&fits);
            if (fits)
                return whole;
        }
        return text.toDouble();
    }

    QString text()
    {
        expect(u'"');
        QString result;
        qsizetype plain = m_at; // mostly up to the end, which takes one copy
        while (plain < m_text.size() && m_text[plain] != u'"' && m_text[plain] != u'\\' && m_text[plain] >= u' ')
            ++plain;
        if (plain > m_at)
            result = m_text.sliced(m_at, plain - m_at).toString();
        m_at = plain;
        for (;;) {
            if (m_at >= m_text.size() || peek() < u' ')
                fail();
            const QChar c = m_text[m_at++];
            if (c == u'"')
                return result;
            result += c == u'\\' ? escaped() : c;
        }
    }

    QChar escaped()
    {
        const QChar c = peek();
        ++m_at;
        switch (c.unicode()) {
        case u'"':
        case u'\\':
        case u'/': return c;
        case u'b': return u'\b';
        case u'f': return u'\f';
        case u'n': return u'\n';
        case u'r': return u'\r';
        case u't': return u'\t';
        case u'u': {
            bool ok = m_at + 4 <= m_text.size();
            const ushort code = ok ? m_text.sliced(m_at, 4).toUShort(&ok, 16) : 0;
            if (!ok)
                fail();
            m_at += 4;
            return QChar(code);
        }
        default: fail();
        }
    }

    QStringView m_text;
    qsizetype m_at = 0;
};

void writeText(QString &out, const QString &text)
{
    out += u'"';
    for (const QChar c : text) {
        switch (c.unicode()) {
        case u'"': out += u"\\\""; break;
        case u'\\': out += u"\\\\"; break;
        case u'\b': out += u"\\b"; break;
        case u'\f': out += u"\\f"; break;
        case u'\n': out += u"\\n"; break;
        case u'\r': out += u"\\r"; break;
        case u'\t': out += u"\\t"; break;
        default:
            if (c < u' ')
                out += QStringLiteral("\\u%1").arg(c.unicode(), 4, 16, QLatin1Char('0'));
            else
                out += c;
        }
    }
    out += u'"';
}

void write(QString &out, const Json &json, int indent, int depth)
{
    const auto newLine = [&](int level) {
        if (indent > 0)
            out += u'\n' + QString(level * indent, u' ');
    };
    if (const auto object = json.as<Json::Object>()) {
        out += u'{';
        for (const auto &[key, value] : *object) {
            newLine(depth + 1);
            writeText(out, key);
            out += indent > 0 ? u": " : u":";
            write(out, value, indent, depth + 1);
            out += u',';
        }
        if (!object->empty()) {
            out.chop(1);
            newLine(depth);
        }
        out += u'}';
    } else if (const auto array = json.as<Json::Array>()) {
        out += u'[';
        for (const Json &value : *array) {
            newLine(depth + 1);
            write(out, value, indent, depth + 1);
            out += u',';
        }
        if (!array->empty()) {
            out.chop(1);
            newLine(depth);
        }
        out += u']';
    } else if (const auto text = json.as<QString>()) {
        writeText(out, *text);
    } else if (const auto real = json.as<double>()) {
        if (!std::isfinite(*real))
            throw Failure(QStringLiteral("Invalid number"));
        out += shortestDecimal(*real);
    } else if (const auto whole = json.as<qint64>()) {
        out += QString::number(*whole);
    } else if (const auto flag = json.as<bool>()) {
        out += *flag ? u"true" : u"false";
    } else {
        out += u"null";
    }
}

} // namespace

Json Json::parse(const QByteArray &utf8)
{
    QStringDecoder decoder(QStringDecoder::Utf8);
    const QString text = decoder(utf8);
    if (decoder.hasError())
        throw Failure(QStringLiteral("Invalid JSON"));
    return Reader(text).document();
}

QByteArray Json::toText(int indent) const
{
    QString text;
    write(text, *this, indent, 0);
    return text.toUtf8();
}

Json Json::fromVariant(const QVariant &value)
{
    switch (value.typeId()) {
    case QMetaType::UnknownType:
    case QMetaType::Nullptr: return {};
    case QMetaType::Bool: return value.toBool();
    case QMetaType::Int:
    case QMetaType::UInt:
    case QMetaType::LongLong: return value.toLongLong();
    case QMetaType::Double:
    case QMetaType::Float: return std::isfinite(value.toDouble()) ? Json(value.toDouble()) : Json(); // a field in which stands only "."
    case QMetaType::QDateTime: return value.toDateTime().isValid() ? Json(toDateTimeText(value.toDateTime())) : Json();
    case QMetaType::QVariantMap: {
        Object object;
        const QVariantMap map = value.toMap();
        for (auto it = map.begin(); it != map.end(); ++it)
            object.emplace_back(it.key(), fromVariant(it.value()));
        return object;
    }
    default:
        if (value.typeId() != QMetaType::QString && value.canConvert<QVariantList>()) {
            Array array;
            for (const QVariant &element : value.toList())
                array.push_back(fromVariant(element));
            return array;
        }
        return value.toString();
    }
}

QVariant Json::toVariant() const
{
    if (const auto object = as<Object>()) {
        QVariantMap map;
        for (const auto &[key, value] : *object)
            map.insert(key, value.toVariant());
        return map;
    }
    if (const auto array = as<Array>()) {
        QVariantList list;
        for (const Json &value : *array)
            list.append(value.toVariant());
        return list;
    }
    if (const auto text = as<QString>())
        return *text;
    if (const auto real = as<double>())
        return *real;
    if (const auto whole = as<qint64>())
        return *whole;
    if (const auto flag = as<bool>())
        return *flag;
    return QVariant::fromValue(nullptr);
}

double Json::toDouble() const
{
    const auto whole = as<qint64>();
    return whole ? double(*whole) : std::get<double>(m_value);
}

const char *Json::typeName() const
{
    static constexpr const char *names[] = {"Null", "bool", "int", "double", "String", "List", "Map"};
    return names[m_value.index()];
}

const Json &Json::operator[](const QString &key) const
{
    static const Json none;
    if (const auto object = as<Object>())
        for (const auto &[name, value] : *object)
            if (name == key)
                return value;
    return none;
}

void Json::set(const QString &key, Json value)
{
    if (isNull())
        m_value = Object{};
    Object &object = std::get<Object>(m_value);
    const auto found = std::find_if(object.begin(), object.end(), [&](const auto &member) { return member.first == key; });
    if (found != object.end())
        found->second = std::move(value);
    else
        object.emplace_back(key, std::move(value));
}
