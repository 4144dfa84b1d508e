#pragma once
#include <QKeyEvent>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>
#include <QStringList>
#include <QTimer>
#include <memory>
#include <qqmlintegration.h>
#include <vector>

/// Hears what a scanner types while a view is shown, wherever the focus is. A scanner is a keyboard that types faster than anybody can,
/// and ends with Enter. What comes that fast is held back until it is known who types: nothing else is filled, pressed or answered by a
/// scan, and fingers don't notice.
///
/// While something lies above the view, like a question, a dialog or a menu, the code waits until that has gone. A field for codes gets
/// them itself: it, or what it stands in, has the property `takesCodes`.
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
    bool takeEnter();
    void beginBurst(const QString &text);
    bool hold(const QKeyEvent &key);
    void letGo();
    void restore() const;
    bool isCovered() const;
    void tellWaiting();

    QPointer<QQuickItem> m_view;
    QPointer<QQuickWindow> m_window;
    QString m_burst;                                ///< what was typed without a pause
    std::vector<std::unique_ptr<QKeyEvent>> m_held; ///< the part of it that nobody has got yet
    QTimer m_beat;                                  ///< runs until there was a pause
    int m_beats = 0;                                ///< since the last key
    int m_slowest = 0;                              ///< most of them between two keys of the burst
    QPointer<QQuickItem> m_field;                   ///< got the first key
    QString m_before;                               ///< what stood there
    bool m_wasSelected = false;
    bool m_hasScanned = false; ///< just now: what the scanner presses behind its Enter belongs to that
    QStringList m_waiting;     ///< codes
};
