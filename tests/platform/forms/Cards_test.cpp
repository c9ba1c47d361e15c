#include "cards/TSampleCard.h"

#include <QtTest/QTest>

#include "support/TTestUser.h"

namespace {

/// The card with the most conditions in the business, drawn from its description alone.
class Cards : public testing::Test
{
protected:
    /// With TEST_PICTURES set, every page at the usual size of type, at the double, and at the double on a small
    /// screen.
    void Draw(TSampleCard &card, const TFormElement &form, const QString &name)
    {
        const QFont usual = QApplication::font();
        for (const auto &[scale, width, size] : {std::tuple(1, 0, "usual"), {2, 0, "large"}, {2, 1280, "narrow"}}) {
            QFont font = usual;
            font.setPointSizeF(usual.pointSizeF() * scale);
            QApplication::setFont(font);
            TFormView view(form, nullptr, ValuesOf(&card.Source));
            TTestUser::TurnTo(view);
            auto *const pages = view.findChild<QTabWidget *>();
            for (int page = 0; page < pages->count(); ++page) {
                pages->setCurrentIndex(page);
                view.resize(width ? QSize(width, 900) : view.sizeHint());
                QCoreApplication::processEvents();
                if (const QString folder = qEnvironmentVariable("TEST_PICTURES"); !folder.isEmpty())
                    view.grab().save(QString("%1/%2-%3-%4.png").arg(folder, name).arg(page + 1).arg(size));
            }
        }
        QApplication::setFont(usual);
    }
};

TEST_F(Cards, Document)
{
    TSampleCard card("SELECT 0 AS OpTyp, 1 AS IsPozycjeVisible, 1 AS IsPodlegaVat, 1 AS MA_Kontrahenta, 'Faktura VAT "
                     "FV/12/2026' AS LabelInfo1, '' AS c_valid_err, 'Brak daty sprzedaży' AS c_valid_msg, e.* "
                     "FROM zero LEFT JOIN opng_e e ON 1 = 1 LIMIT 1");
    Draw(card, card.Document(), "Document");
}

} // namespace
