#pragma once

class QWidget;

/// Gives every caption, button and page of a window an Alt key of its own. Those marked by "&" are kept where they are
/// unique; the others find a free letter. Fields on different pages may share one.
void AssignMnemonics(QWidget *window);
