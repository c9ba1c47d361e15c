#pragma once

#include "framework/grids/TGridSearch.h"
#include "framework/props/TStoredComponent.h"

class TGridList;
class TPersistLayout;

/// How a user likes the lists of a window to look. What he has not chosen is as the desktop has it.
class TGridListLayout : public TStoredComponent
{
    Q_OBJECT
    Q_PROPERTY(QString Font MEMBER Font)
    Q_PROPERTY(QString FontColor MEMBER FontColor)
    Q_PROPERTY(QString Color MEMBER Color)
    Q_PROPERTY(QString ColorTag MEMBER ColorTag)
    Q_PROPERTY(QString ColorStatus1 MEMBER ColorStatus1)
    Q_PROPERTY(bool HLines MEMBER HLines)
    Q_PROPERTY(bool VLines MEMBER VLines)
    Q_PROPERTY(bool ShowGraphics MEMBER ShowGraphics)
    Q_PROPERTY(bool ShowLP MEMBER ShowLP)
    Q_PROPERTY(bool PanelPulpitVisible MEMBER PanelPulpitVisible)
    Q_PROPERTY(int GridSearchMode MEMBER GridSearchMode)
public:
    Q_INVOKABLE explicit TGridListLayout(QObject *owner = nullptr) : TStoredComponent(owner) { Stored_Type = 4000; }

    // Empty: the desktop's.
    QString Font;                       // as QFont writes it
    QString FontColor, Color, ColorTag; // "#e2e2e2": of the text, the background, and of checked rows
    QString ColorStatus1;               // of the text of rows that do not count yet
    bool HLines = true, VLines = false;
    bool ShowGraphics = true;
    bool ShowLP = true; // the numbers of the rows
    bool PanelPulpitVisible = false;
    int GridSearchMode = gsmdDX;

    /// Takes over only the background of the colours: which rows are checked the list knows.
    void ApplyTo(TGridList &grid) const;
    /// As the user or the company has chosen it.
    std::optional<QColor> ColorOfTicked() const;
    /// Lines and background colours are also a part of the arrangement of columns, and so of its patterns.
    void CopyTo(TPersistLayout &layout) const;
    void CopyFrom(const TPersistLayout &layout);
};

/// "Ustawienia wyglądu przeglądarki", with a sample. True when the user changed them.
bool EGridListLayoutExecute(TGridListLayout &layout);
