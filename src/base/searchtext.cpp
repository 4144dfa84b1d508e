#include "base/searchtext.h"
#include <QVarLengthArray>
#include <array>
#include <string_view>

/// What a letter counts as; 0 for what doesn't count.
static constexpr char32_t dropped = 0;
static char32_t foldedLetter(char32_t letter)
{
    switch (letter) {
    case U'أ':
    case U'إ':
    case U'آ': return U'ا';
    case U'ة': return U'ه';
    case U'ى': return U'ي';
    case U'ـ': return dropped;
    default: break;
    }
    if (letter >= U'٠' && letter <= U'٩')
        return letter - U'٠' + U'0';
    if (letter >= 0x600 && letter < 0x700 && QChar::category(letter) == QChar::Mark_NonSpacing)
        return dropped;
    return QChar::toCaseFolded(letter);
}

namespace {

/// The bytes that take the place of a letter.
struct Bytes
{
    char size = 0;
    char bytes[4] = {};

    explicit Bytes(char32_t letter = dropped)
    {
        if (letter == dropped)
            return;
        const QByteArray utf8 = QString::fromUcs4(&letter, 1).toUtf8();
        size = char(utf8.size());
        std::copy(utf8.begin(), utf8.end(), bytes);
    }
};

/// All letters of one and of two bytes, which are those of nearly every text.
struct Table
{
    std::array<Bytes, 0x800> letters;
    Table()
    {
        for (char32_t letter = 1; letter < letters.size(); ++letter)
            letters[letter] = Bytes(foldedLetter(letter));
    }
};

} // namespace

using Buffer = QVarLengthArray<char, 512>;

static void fold(QByteArrayView utf8, Buffer &folded)
{
    static const Table table;
    folded.resize(utf8.size() * 2 + 4); // some small letters take more bytes than their capitals
    char *to = folded.data();
    const auto put = [&](const Bytes &letter) {
        std::copy_n(letter.bytes, 4, to);
        to += letter.size;
    };
    for (auto at = utf8.begin(); at != utf8.end();) {
        const auto first = uchar(*at);
        const qsizetype left = utf8.end() - at;
        if (first < 0x80) {
            put(table.letters[first]);
            ++at;
        } else if (first >= 0xC0 && first < 0xE0 && left > 1) {
            put(table.letters[(first & 0x1F) << 6 | (uchar(at[1]) & 0x3F)]);
            at += 2;
        } else if (first >= 0xE0 && first < 0xF0 && left > 2) {
            put(Bytes(foldedLetter((first & 0x0F) << 12 | (uchar(at[1]) & 0x3F) << 6 | (uchar(at[2]) & 0x3F))));
            at += 3;
        } else { // signs of four bytes, and what is damaged
            *to++ = *at++;
        }
    }
    folded.resize(to - folded.data());
}

SearchText::SearchText(QByteArrayView typedUtf8)
{
    Buffer folded;
    fold(typedUtf8, folded);
    m_folded = QByteArray(folded.data(), folded.size());
}

bool SearchText::isIn(QByteArrayView utf8) const
{
    Buffer folded;
    fold(utf8, folded);
    return std::string_view(folded.data(), size_t(folded.size())).find(std::string_view(m_folded.data(), size_t(m_folded.size()))) !=
           std::string_view::npos;
}
