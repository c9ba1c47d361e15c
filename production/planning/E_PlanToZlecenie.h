#pragma once

class QString;
class QVariant;

// What is wanted becomes a production order: the user corrects quantities by what is in stock, sees products and
// materials, and the order opens in its editor.

/// Of the positions of a plan that have none yet. True when an order was saved; they are linked to it in the same save.
bool BuildOrderFromPlan(const QString &plan);
/// The same as far as the list of products and materials.
void PreviewOrderOfPlan(const QString &plan);
/// Of one product.
bool BuildOrderForGoods(const QVariant &goods);
