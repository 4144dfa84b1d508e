#pragma once
#include <QKeyEvent>
#include <QPointer>
#include <QQuickItem>
#include <QQuickWindow>
#include <QSet>
#include <qqmlintegration.h>
#include <vector>

/// Wants the codes that are scanned while its view is shown, wherever the focus is:
///
///     ScanTarget { view: root; onScanned: code => root.scan(code); onTyped: bar.focusSearch() }
///
/// While something lies above the view, like a question, a dialog or a menu, the code waits until that has gone. A dialog for which a scan
/// `isEnter` saves and closes, and the code goes on to the view. When it stays the code is forgotten, and has to be scanned again.
class ScanTarget : public QObject
{
    Q_OBJECT
    QML_ELEMENT
    Q_PROPERTY(QQuickItem *view MEMBER m_view NOTIFY viewChanged) ///< none: no codes are wanted now
    Q_PROPERTY(bool isEnter MEMBER m_isEnter NOTIFY viewChanged)
public:
    explicit ScanTarget(QObject *parent = nullptr);
    ~ScanTarget() override;

    const QQuickItem *view() const { return m_view; }
    bool isEnter() const { return m_isEnter; }
    bool isShown() const { return m_view && m_view->isVisible() && m_view->isEnabled(); }

signals:
    void viewChanged();
    void scanned(const QString &code, const QString &whole); ///< `whole` begins with what came just before, which may belong to it
    void typed(); ///< a letter or digit where nothing can be written: it goes to whatever has the focus after this

private:
    QPointer<QQuickItem> m_view;
    bool m_isEnter = false;
};

/// Hears what a scanner types into a window.
///
/// 1. A scanner is a keyboard that types a code and presses Enter at once, as nobody's fingers do. Its keys go where all keys go.
/// 2. An Enter or Tab less than 80 ms behind three keys that were as fast ends a code. The fields get back what they had before, nobody
///    gets the Enter, and the code goes to the `ScanTarget` that is shown. Where there is none, all that happens is a message.
/// 3. Where nothing can be written one key is enough, and those behind it do nothing.
/// 4. A bad radio stops once within a code, for up to 0.4 s. Behind three keys the code goes on. Less may have been typed by somebody: it
///    stays, and the target is told of both.
/// 5. While the next key may still belong to the code, nobody gets a touch, a click or a shortcut: it would pay without the item.
///
/// A field for codes keeps them, and gets the Enter: it, or what it stands in, has the property `takesCodes`.
///
/// It also keeps a key that is held down from doing anything twice.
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
    struct Field
    {
        QPointer<QQuickItem> item;
        QString text;
        int selectionStart = 0, selectionEnd = 0;
    };
    /// The last keys, which came as fast as a scanner's.
    struct Run
    {
        QString written, meant; ///< by the active layout, and by an American keyboard
        bool isLatin = true;
        bool hasStalled = false;
        bool isOver = false;       ///< Enter has come as fast, too
        std::vector<Field> fields; ///< as they were before
        QString code() const { return isLatin ? written : meant; }
        bool goesOn(qint64 pause) const; ///< by a key that comes so long after the last one
    };
    struct Waiting
    {
        QPointer<ScanTarget> target;
        QString code, whole;
    };

    bool isHeldInVain(const QKeyEvent &press) const;
    bool takeKey(const QKeyEvent &key);
    bool isAmidCode(const QInputEvent &event) const;
    bool takeTouch(QPointerEvent &touch);
    bool endRun(qint64 pause);
    void forget();
    ScanTarget *target(bool isEnter = false) const;
    bool covers(const ScanTarget &target) const;
    void tellWaiting();

    QPointer<QQuickWindow> m_window;
    Run m_run;
    QString m_before;   ///< what came shortly before it
    qint64 m_last = 0;  ///< when the last key was pressed
    quint64 m_told = 0; ///< the same by the clock of touches
    QList<Waiting> m_waiting;
    QSet<int> m_silenced; ///< keys whose last press nobody got, and whose release therefore nobody gets
};
