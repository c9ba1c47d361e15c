#include "TGridHeaderFilterCombo.h"

#include <QSortFilterProxyModel>
#include <QStringListModel>

#include "TSearchText.h"
#include "platform/forms/TApplication.h"

TGridHeaderFilterCombo::TGridHeaderFilterCombo(QWidget *owner, const TChoices &values,
                                               std::function<void(int index)> choose)
    : QFrame(owner, Qt::Popup), FValues(new QListView), FText(new TSearchText({}, FValues)), FChoose(std::move(choose))
{
    setAttribute(Qt::WA_DeleteOnClose);
    setFrameStyle(QFrame::StyledPanel);
    constexpr int mostCharacters = 80;
    QStringList texts(QStringLiteral("<brak filtrowania>"));
    for (const TChoice &value : values) {
        texts += value.Text.isEmpty() ? QStringLiteral("(brak)") : value.Text;
        FCharacters = qBound(FCharacters, int(value.Text.size()), mostCharacters);
    }
    auto *const narrowed = new QSortFilterProxyModel(this);
    narrowed->setSourceModel(new QStringListModel(texts, this));
    narrowed->setFilterCaseSensitivity(Qt::CaseInsensitive);
    FValues->setModel(narrowed);
    FValues->setUniformItemSizes(true);
    FValues->setEditTriggers(QAbstractItemView::NoEditTriggers);
    FValues->setFrameShape(QFrame::NoFrame);
    FValues->setCurrentIndex(narrowed->index(0, 0));
    FText->setPlaceholderText(QStringLiteral("Szukaj"));
    FText->addAction(QIcon::fromTheme(QStringLiteral("search")), QLineEdit::LeadingPosition);

    connect(FText, &QLineEdit::textEdited, this, [this, narrowed](const QString &text) {
        narrowed->setFilterFixedString(text);
        FValues->setCurrentIndex(narrowed->index(0, 0));
    });
    connect(FText, &QLineEdit::returnPressed, this, [this] { Choose(); });
    connect(FValues, &QAbstractItemView::clicked, this, [this] { Choose(); });

    auto *const column = new QVBoxLayout(this);
    column->setContentsMargins(2, 2, 2, 2);
    column->setSpacing(2);
    column->addWidget(FText);
    column->addWidget(FValues);
}

void TGridHeaderFilterCombo::ShowBelow(const QRect &place)
{
    constexpr int mostRows = 25;
    const int scroll = style()->pixelMetric(QStyle::PM_ScrollBarExtent);
    const int widest = fontMetrics().averageCharWidth() * FCharacters;
    const int rows = qMin(mostRows, FValues->model()->rowCount());
    FValues->setFixedHeight(rows * FValues->sizeHintForRow(0) + 2);
    const QSize size = sizeHint().expandedTo({0, 0});
    QRect window(place.bottomLeft(), QSize(qMax(place.width(), widest + 2 * scroll), size.height()));
    const QRect screen = parentWidget()->screen()->availableGeometry();
    window.moveRight(qMin(window.right(), screen.right()));
    window.moveBottom(qMin(window.bottom(), screen.bottom()));
    setGeometry(window);
    show();
    FText->setFocus();
}

void TGridHeaderFilterCombo::Choose()
{
    const auto *const narrowed = static_cast<QSortFilterProxyModel *>(FValues->model());
    const QModelIndex chosen = narrowed->mapToSource(FValues->currentIndex());
    if (!chosen.isValid())
        return;
    close();
    TApplication::Safely([this, index = chosen.row() - 1] { FChoose(index); });
}
