#pragma once
#include <QBasicTimer>
#include <QKeyEvent>
#include <QPointer>
#include <QQuickItem>
#include <memory>
#include <vector>

/// Tells what a barcode scanner types from what people do, by its speed, so that a code is heard wherever the keyboard's focus is on
/// a page. The button or the field that has it gets nothing of the code: neither its digits nor the Enter at its end.
///
/// Keys wait for a moment until it is clear whose they are. People don't notice.
class ScannerKeys : public QQuickItem
{
    Q_OBJECT
    QML_ELEMENT
    /// Below it codes are typed as they come, because it hears them itself.
    Q_PROPERTY(QQuickItem *search MEMBER m_search NOTIFY searchChanged)
public:
    explicit ScannerKeys(QQuickItem *parent = nullptr);

signals:
    void searchChanged();
    void scanned(const QString &code);
    void missed(); ///< a code came while the user had to answer a question

protected:
    void itemChange(ItemChange change, const ItemChangeData &value) override;
    bool eventFilter(QObject *window, QEvent *event) override;
    void timerEvent(QTimerEvent *event) override;

private:
    enum class Place { Page, Search, Question, Elsewhere };
    Place placeOfFocus() const;
    bool take(QKeyEvent *key);
    void letGo(); ///< the keys were typed by hand

    QPointer<QQuickWindow> m_window;
    QPointer<QQuickItem> m_search;
    std::vector<std::unique_ptr<QKeyEvent>> m_held;
    QString m_code;
    ulong m_lastTime = 0;
    QBasicTimer m_patience;
    bool m_isGivingBack = false;
};
