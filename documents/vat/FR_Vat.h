#pragma once

#include <QWidget>

class TField;
class TFormView;
class TVatRows;

/// The VAT table of a document in its editor: net, VAT and gross by rate, in the home currency and in the document's.
class TFRVat : public QWidget
{
    Q_OBJECT
public:
    explicit TFRVat(TVatRows &table, QWidget *owner = nullptr);

    void SetReadOnly(bool readOnly);
    /// Offers to type into a table that is only read.
    void ShowEditButton(bool show);
    /// What the button does instead of letting him type here.
    std::function<void()> EditElsewhere;
    /// Whether the document may be changed.
    std::function<bool()> CanChange = [] { return true; };

    /// Gives up what was typed: the table follows the positions again.
    void ActionPrzeliczTabelkeVatExecute();

    /// Lets him type; with the VAT, where the positions tell the net.
    void BeginTyping();

private:
    void ShowColumns();
    bool IsBesideSum() const;
    QString FooterText(const TField &column) const;

    TVatRows &FTable;
    TFormView *FView = nullptr;
    bool FReadOnly = false, FShowsEditButton = false, FIsForeign = false;
};
