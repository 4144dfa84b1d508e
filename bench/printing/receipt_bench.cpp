#include "paper/pages.h"
#include "printing/samples.h"
#include "ui/uisetup.h"
#include <QBuffer>
#include <QElapsedTimer>
#include <QGuiApplication>
#include <algorithm>
#include <cstdio>

// A receipt of 20 lines, from the document to the first byte for the printer: under 50 ms, the first one too. None of it runs
// on the interface thread.

/// Notes when something is written first.
class Spool : public QBuffer
{
public:
    QElapsedTimer clock;
    double firstByte = 0;

protected:
    qint64 writeData(const char *data, qint64 size) override
    {
        if (firstByte == 0)
            firstByte = double(clock.nsecsElapsed()) / 1e6;
        return QBuffer::writeData(data, size);
    }
};

int main(int argc, char **argv)
{
    QGuiApplication app(argc, argv);
    setUpFonts();
    Document bill = samples::document(DocumentType::Sale);
    while (bill.lines.size() < 20)
        bill.lines.append(bill.lines[bill.lines.size() % 3]);
    std::vector<double> first, whole;
    for (int i = 0; i < 50; ++i) {
        Spool spool;
        spool.open(QIODevice::WriteOnly);
        spool.clock.start();
        paper::writePdf(documentPrintout(bill, samples::facts(), samples::frame(PageSize::Roll80)), spool);
        first.push_back(spool.firstByte);
        whole.push_back(double(spool.clock.nsecsElapsed()) / 1e6);
    }
    std::printf("first receipt: %.1f ms to the first byte, %.1f ms in all\n", first[0], whole[0]);
    std::sort(whole.begin(), whole.end());
    std::printf("later ones:    %.1f ms in all, in the middle\n", whole[whole.size() / 2]);
}
