#pragma once

#include <QAbstractScrollArea>
#include <QCache>
#include <QPixmap>

#include <functional>
#include <memory>
#include <vector>

class QLabel;
class TPreparedPages;
class TReport;

/// Finished pages below each other, to be read, searched and zoomed. Shows the first one as soon as it is there, and
/// above the pages what went wrong while they were made.
class TReportPreview : public QAbstractScrollArea
{
    Q_OBJECT
public:
    enum TZoom { WholePage, PageWidth, Percent };

    explicit TReportPreview(QWidget *parent = nullptr);
    ~TReportPreview() override;

    void SetPages(const std::shared_ptr<TPreparedPages> &pages);
    std::shared_ptr<TPreparedPages> Pages() const { return FPages; }

    /// Prepares a report and shows its pages meanwhile; the window takes input all the time, so it has to be modal.
    /// False when it was cancelled; the pages made until then stay. A printout of several templates brings its own way
    /// to fill them.
    bool Prepare(TReport &report, const std::function<void()> &fill = {});
    bool IsPreparing() const { return FPreparing; }
    void Cancel() { FCancelled = true; }

    /// From 1; 0 without pages.
    int CurrentPage() const;
    void SetCurrentPage(int page);

    TZoom Zoom() const { return FZoom; }
    void SetZoom(TZoom zoom, int percent = 100);
    /// As the page is shown now.
    int ZoomPercent() const;

    /// Goes to the next place that holds the text, or the one before, and marks all of them. False when there is none.
    bool Find(const QString &text, bool backward = false);

Q_SIGNALS:
    /// Another page is current, or there are more of them.
    void PageChanged(int page);
    void ZoomChanged();
    /// A text was clicked: the name of the template's object that printed it, and the text itself.
    void ObjectClicked(const QString &object, const QString &text, Qt::MouseButton button);

protected:
    void paintEvent(QPaintEvent *event) override;
    void resizeEvent(QResizeEvent *event) override;
    void scrollContentsBy(int dx, int dy) override;
    void wheelEvent(QWheelEvent *event) override;
    void keyPressEvent(QKeyEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;

private:
    struct TPlace
    {
        int Page = -1;
        int Item = -1;
    };
    void PagesAdded();
    void ShowProblems();
    void UpdateSize();
    double Scale() const;
    QRect PageRect(int page) const; // in the viewport
    int PageAt(int y) const;
    const QPixmap &Picture(int page);
    void PaintMarks(QPainter &painter, int page);
    void ShowPlace(const TPlace &place);

    std::shared_ptr<TPreparedPages> FPages;
    std::vector<double> FTops; // of the pages at 100 %, without the gaps between them; one more for the end
    double FWidest = 0;
    TZoom FZoom = PageWidth;
    int FPercent = 100;
    QCache<int, QPixmap> FPictures;
    QLabel *FProblems;
    QString FSought;
    TPlace FFound;
    int FLastPage = 0;
    bool FPreparing = false;
    bool FCancelled = false;
};
