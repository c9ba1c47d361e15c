#pragma once

#include <QPointer>
#include <QWidget>

#include "framework/grids/IDBGUIViewer.h"

/// What has the keyboard, or had it before the user went into a menu: commands are meant for that.
QWidget *FocusBehindMenus();

/// The edit field or text that somebody writes in, whatever its class, as the standard actions use it.
class TEditTarget
{
public:
    TEditTarget() = default;
    /// The one with the focus, in that window; none when something else has it.
    static TEditTarget Focused(const QWidget *window);

    explicit operator bool() const { return FControl; }

    /// gtEditSelectAll to gtEditPaste.
    bool Can(TDBGUIType type) const;
    void Do(TDBGUIType type) const;

    QString Text() const;
    /// Selects the next place where the text stands, seen from the selection; false when there is none.
    bool Find(const QString &text, bool matchCase, bool wholeWords, bool forward) const;

private:
    QPointer<QWidget> FControl;
};
