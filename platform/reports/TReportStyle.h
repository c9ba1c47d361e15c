#pragma once

#include <QColor>
#include <QFont>
#include <QList>
#include <QObject>
#include <QString>

/// What a cell of a printout looks like: its letters, background and frame. Sizes are in points.
struct TReportLook
{
    Q_GADGET
    Q_PROPERTY(QString FontName MEMBER FontName)
    Q_PROPERTY(double FontSize MEMBER FontSize)
    Q_PROPERTY(bool Bold MEMBER Bold)
    Q_PROPERTY(bool Italic MEMBER Italic)
    Q_PROPERTY(bool Underline MEMBER Underline)
    Q_PROPERTY(QColor TextColor MEMBER TextColor)
    Q_PROPERTY(QColor Color MEMBER Color)
    Q_PROPERTY(TFrameSides Frame READ GetFrame WRITE SetFrame)
    Q_PROPERTY(double FrameWidth MEMBER FrameWidth)
    Q_PROPERTY(QColor FrameColor MEMBER FrameColor)
public:
    enum TFrameSide { None = 0, Left = 1, Top = 2, Right = 4, Bottom = 8, All = 15 };
    Q_DECLARE_FLAGS(TFrameSides, TFrameSide)
    Q_FLAG(TFrameSides)

    QString FontName = QStringLiteral("Noto Sans");
    double FontSize = 8;
    bool Bold = false;
    bool Italic = false;
    bool Underline = false;
    QColor TextColor = Qt::black;
    QColor Color; // the background; none shows what lies beneath
    TFrameSides Frame;
    double FrameWidth = 0.25;
    QColor FrameColor = Qt::black;

    TFrameSides GetFrame() const { return Frame; }
    void SetFrame(TFrameSides sides) { Frame = sides; }
    QFont Font() const;
    void SetFont(const QFont &font);
    bool operator==(const TReportLook &) const = default;
};
Q_DECLARE_OPERATORS_FOR_FLAGS(TReportLook::TFrameSides)

/// A look that templates and programs call by name.
struct TReportStyle : TReportLook
{
    Q_GADGET
    Q_PROPERTY(QString Name MEMBER Name)
public:
    QString Name;
};

/// The named looks of one printout. Names are compared without regard to case.
struct TReportStyles
{
    QString Name;
    QList<TReportStyle> Items;

    TReportStyle *Find(const QString &name);
    const TReportStyle *Find(const QString &name) const;
};

/// Several sets of styles to choose from, kept in a file or as a text.
class TReportStyleSheet
{
public:
    QList<TReportStyles> Sets;

    TReportStyles *Find(const QString &name);
    /// Raises EReportError when the file or text cannot be read.
    void LoadFromFile(const QString &fileName);
    void LoadFromText(const QString &xml);
    QString ToText() const;
};
