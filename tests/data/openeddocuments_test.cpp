/*
 * Puts a list of opened entries through closing, selecting, replacing and removing, and checks
 * what is left and which entry is current. Each case builds a new list, applies one change to it
 * and compares the text that shown makes of the result.
 */
#include "records/openeddocuments.h"
#include "testing/printing.h"
#include <gtest/gtest.h>

using Opened = OpenedDocuments<QString>;

/// "a [b] c": the current entry stands in brackets, after the others when it is none of them.
static std::string shown(const Opened &opened)
{
    QStringList texts;
    for (const QString &entry : opened.entries())
        texts.append(opened.current() == entry ? u'[' + entry + u']' : entry);
    // No expected text holds a +, so a current entry that is missing from the list fails the case.
    if (opened.current() && !opened.entries().contains(*opened.current()))
        texts.append(QStringLiteral("+ ") + *opened.current());
    return texts.join(u' ').toStdString();
}

TEST(OpenedDocuments, KeepOneCurrentThroughEveryChange)
{
    struct Case
    {
        const char *current;
        void (*change)(Opened &);
        const char *result;
    };
    for (const auto &[current, change, result] : {
             // Closing the current b passes on to c, which follows it; closing c, the last, goes
             // back to b.
             Case{"b", [](Opened &o) { o.closeOpenedEntry(*o.current()); }, "a [c]"},
             {"c", [](Opened &o) { o.closeOpenedEntry(*o.current()); }, "a [b]"},
             {"b", [](Opened &o) { o.closeOpenedEntry(o.entries()[0]); }, "[b] c"},
             {"b", [](Opened &o) { o.closeOpenedEntry("a", "d"); }, "b c [d]"},
             {"b", [](Opened &o) { o.closeOpenedEntry("b", "b"); }, "a c [b]"},
             {"b", [](Opened &o) { o.closeOpenedEntry("x", "d"); }, "a [b] c"},
             {"b", [](Opened &o) { o.addToSelection(o.entries()[0]); }, "[a] b c"},
             {"b", [](Opened &o) { o.addToSelection("d"); }, "a b c [d]"},
             {"b", [](Opened &o) { o.replaceInSelection(*o.current(), "B"); }, "a [B] c"},
             {"b", [](Opened &o) { o.replaceInSelection("a", "c"); }, "c [b]"},
             {"b", [](Opened &o) { o.replaceInSelection("x", "d"); }, "a [b] c"},
             {"b", [](Opened &o) { o.removeOpenedEntriesWhere([](const QString &entry) { return entry > u"a"; }); }, "a"},
             {"b", [](Opened &o) { o.removeOpenedEntriesWhere([](const QString &entry) { return entry > u"x"; }); }, "a [b] c"},
         }) {
        // The second a is dropped: the expected texts hold it once, as in "a b c [d]".
        Opened opened({"a", "b", "a", "c"}, current);
        change(opened);
        EXPECT_EQ(shown(opened), result);
    }
    // With its only entry closed, the list must equal a default one, so no current may stay
    // behind.
    Opened last({"a"}, "a");
    last.closeOpenedEntry("a");
    EXPECT_EQ(last, Opened());
}
