#pragma once
#include "ui/typing.h"
#include <QKeyEvent>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>
#include <QTimer>
#include <memory>
#include <qqmlintegration.h>
#include <vector>

/// Wants the codes that are scanned while its view is shown, wherever the focus is:
///
///     ScanTarget { view: root; onScanned: code => root.scan(code); onTyped: bar.focusSearch() }
///
/// While something lies above the view, like a question, a dialog or a menu, the code waits until that has gone.
class ScanTarget : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *view MEMBER m_view NOTIFY viewChanged) ///< none: no codes are wanted now
public:
    explicit ScanTarget(QObject *parent = nullptr);
    ~ScanTarget() override;

    const QQuickItem *view() const { return m_view; }
    bool isShown() const { return m_view && m_view->isVisible() && m_view->isEnabled(); }

signals:
    void viewChanged();
    void scanned(const QString &code);
    void typed(); ///< a letter or digit where nothing can be written: it goes to whatever has the focus after this

private:
    QPointer<QQuickItem> m_view;
};

/// Hears what a scanner types into a window, and tells it from what people type as `Typing` says. Until that is known nobody gets the
/// keys: nothing is filled, pressed or answered by a scan, and fingers don't notice. The code goes to the `ScanTarget` that is shown.
/// Where there is none, all that happens is a message.
///
/// It also keeps a key that is held down from doing anything twice.
///
/// A field for codes gets them itself: it, or what it stands in, has the property `takesCodes`.
class ScanCatcher : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickWindow *window READ window WRITE setWindow NOTIFY windowChanged)
public:
    explicit ScanCatcher(QObject *parent = nullptr);

    QQuickWindow *window() const { return m_window; }
    void setWindow(QQuickWindow *window);
    bool eventFilter(QObject *window, QEvent *event) override;

signals:
    void windowChanged();

private:
    /// A key that `Typing` thinks about, with what it has done so far.
    struct Stroke
    {
        std::vector<std::unique_ptr<QKeyEvent>> held; ///< that nobody has got yet
        bool isWritten = false;
        QPointer<QQuickItem> place; ///< has the focus
        QString before;             ///< what stood there, if it is written
        int selectionStart = 0, selectionEnd = 0;
    };
    struct Waiting
    {
        QPointer<ScanTarget> target;
        QString code;
    };

    bool isHeldInVain(const QKeyEvent &press) const;
    bool takeKey(const QKeyEvent &key);
    bool takeRelease(const QKeyEvent &key);
    bool follow(const QKeyEvent &letter);
    void settle(const QList<Typing::Part> &parts);
    void write(Stroke &stroke);
    static void takeBack(const Stroke &stroke);
    void takeCode(const QString &code, QQuickItem *place);
    ScanTarget *target() const;
    bool covers(const ScanTarget &target) const;
    void tellWaiting();

    QPointer<QQuickWindow> m_window;
    Typing m_typing;
    std::vector<Stroke> m_strokes; ///< for each key that `m_typing` hasn't forgotten
    QTimer m_beat;                 ///< runs while keys wait
    qint64 m_quietUntil = 0;       ///< as far as is known, in the time of the keys
    QList<Waiting> m_waiting;
    bool m_isWriting = false;
    std::optional<int> m_silenced; ///< the key whose last press nobody got, and whose release therefore nobody gets
};
