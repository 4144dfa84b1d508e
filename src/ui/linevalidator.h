#pragma once
#include <QValidator>
#include <qqmlintegration.h>

/// Keeps a text in one line. A cell that was copied from a table brings its end along, which would be stored, looked for and printed.
class LineValidator : public QValidator
{
    Q_OBJECT
    QML_ELEMENT
public:
    State validate(QString &text, int &cursor) const override
    {
        while (text.endsWith(u'\n') || text.endsWith(u'\t'))
            text.chop(1);
        text.replace(u'\n', u' ').replace(u'\t', u' ');
        cursor = qMin(cursor, int(text.size()));
        return Acceptable;
    }
};
