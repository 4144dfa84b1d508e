#pragma once
#include <QObject>

/// Lets the wheel scroll what is under the pointer. Where a dialog is open, Qt 6.4 keeps the wheel from all that lies above it, such as the
/// list of a picker.
class PopupWheel : public QObject
{
public:
    using QObject::QObject;
    bool eventFilter(QObject *window, QEvent *event) override;
};
