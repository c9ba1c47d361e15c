#pragma once

#include <QTextEdit>

#include <memory>

/// A text to read: wrapped at a comfortable width, scrolled when it is longer than a screen bears, can be copied.
/// With a number of lines it keeps that height whatever it says.
class TTextBlock : public QTextEdit
{
public:
    explicit TTextBlock(QWidget *owner, bool heading = false, int lines = 0);

    void SetText(const QString &text);

    QSize sizeHint() const override;
    QSize minimumSizeHint() const override;
    bool hasHeightForWidth() const override { return true; }
    int heightForWidth(int width) const override;

protected:
    void resizeEvent(QResizeEvent *event) override;
    void mouseReleaseEvent(QMouseEvent *event) override;
    void changeEvent(QEvent *event) override;

private:
    QFont TextFont() const;
    std::unique_ptr<QTextDocument> LaidOut(int width) const;
    void ChooseScrollBar();
    /// The size of the text when it may be that wide.
    QSize Measured(int width) const;

    bool FHeading;
    int FLines;
};
