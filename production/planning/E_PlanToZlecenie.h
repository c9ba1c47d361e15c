#pragma once

class QString;
class QVariant;
class TDataSet;
class TShellPW_RW;

// What is wanted becomes a production order: the user corrects quantities by what is in stock, sees products and
// materials, and the order opens in its editor.

/// Makes an order of the positions of a plan that have none yet. True when an order was saved; they are linked to it in
/// the same save.
bool BuildOrderFromPlan(const QString &plan);
/// Within the save of an order that was made of a plan: what of it the order does not make waits for another one. Rows
/// with "GUID", "idnTowr", "RecepturaGUID", "IloscPlan", "Proponowana" and "Ilosc".
void MarkAsOrdered(const QString &plan, const TDataSet &wanted, const TShellPW_RW &needs);
/// An order as far as the list of products and materials.
void PreviewOrderOfPlan(const QString &plan);
/// Makes an order of one product.
bool BuildOrderForGoods(const QVariant &goods);
