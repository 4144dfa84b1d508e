#include "base/files.h"
#include <gtest/gtest.h>

TEST(Files, ATitleNamesAFileOnEverySystem)
{
    const std::pair<const char *, const char *> names[] = {
        {"فاتورة مبيعات - 2026", "فاتورة مبيعات - 2026"},
        {"../Bill: 5", "_Bill_ 5"},
        {R"(C:\Users|"A" <b>?*)", "C__Users__A_ _b___"},
        {"two\nlines\t", "two_lines_"},
        {"Tea & Co. ", "Tea & Co"},
        {"con", "_con"},
        {"LPT1.pdf", "_LPT1.pdf"},
        {"Console", "Console"},
        {" .. ", "_"},
    };
    for (const auto &[title, name] : names)
        EXPECT_EQ(safeFileName(title), name) << title;
}
