#pragma once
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

/// Hears what a scanner types into a window. A scanner is a keyboard that types faster than anybody can, and mostly ends with Enter.
/// What comes that fast is held back until it is known who types: nothing is filled, pressed or answered by a scan, and fingers don't
/// notice. The code goes to the `ScanTarget` that is shown. Where there is none, all that happens is a message.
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
    bool isHeldInVain(const QKeyEvent &press) const;
    bool takeKey(const QKeyEvent &key);
    bool takeEnd(const QKeyEvent &key, qint64 time);
    int longestPause() const;
    void beginBurst(const QString &text, bool isSoon);
    QString code() const { return m_isLatin ? m_burst : m_meant; }
    bool isScan(qint64 untilEnter) const;
    bool takeScan();
    void pause();
    void letGo();
    void forget();
    void restore() const;
    ScanTarget *target() const;
    bool covers(const ScanTarget &target) const;
    void tellWaiting();

    QPointer<QQuickWindow> m_window;
    QString m_burst;                                ///< what was typed without a pause
    QString m_meant;                                ///< the same on an American keyboard
    bool m_isLatin = true;                          ///< whether the layout writes what a scanner means
    QString m_lead;                                 ///< what was typed just before: the code's beginning, when this is its rest
    int m_piece = 1;                                ///< how many bursts have followed one another that soon
    std::vector<std::unique_ptr<QKeyEvent>> m_held; ///< the part of it that nobody has got yet
    qint64 m_last = 0;                              ///< when its last key was pressed
    qint64 m_slowest = 0;                           ///< the longest time between two of its keys
    QPointer<QQuickItem> m_field;                   ///< got its first key
    QString m_before;                               ///< what stood there
    bool m_wasSelected = false;
    qint64 m_enterUntil = -1;   ///< an Enter up to then still belongs to the last scan
    bool m_expectsEnter = true; ///< as the last scan had one
    QTimer m_beat;              ///< runs until there was a pause
    int m_beats = 0;            ///< since the last key
    struct Waiting
    {
        QPointer<ScanTarget> target;
        QString code;
    };
    QList<Waiting> m_waiting;
    bool m_isLettingGo = false;
    int m_silenced = 0; ///< the key whose last press nobody got, and whose release therefore nobody gets
};
