#pragma once
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTimer>
#include <qqmlintegration.h>

class QKeyEvent;

/// Hears what a scanner types while a view is shown, wherever on the page the focus is. A scanner is a keyboard that types faster
/// than anybody can, and ends with Enter. What other fields got of a scan is taken out of them again. While a dialog is open a scan only
/// sounds like an error, unless a text is being written there.
///
/// A letter or digit that somebody types where nothing can be written leads to the view's search.
class ScanCatcher : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *view MEMBER m_view WRITE setView NOTIFY viewChanged)
public:
    explicit ScanCatcher(QObject *parent = nullptr);

    void setView(QQuickItem *view);
    bool eventFilter(QObject *window, QEvent *event) override;

signals:
    void viewChanged();
    void scanned(const QString &code);
    void typed(); ///< and goes to whatever has the focus after this

private:
    void watch(QQuickWindow *window);
    bool takeKey(const QKeyEvent &key);
    void restore() const;

    QPointer<QQuickItem> m_view;
    QPointer<QQuickWindow> m_window;
    QString m_burst;              ///< what was typed without a pause
    QTimer m_beat;                ///< runs until there was a pause
    int m_beats = 0;              ///< since the last key
    QPointer<QQuickItem> m_field; ///< into which it went
    QString m_before;             ///< what stood there
    bool m_wasSelected = false;
};
