#include <QSortFilterProxyModel>

#include "TBench.h"

#include "framework/data/SqlWork.h"
#include "framework/grids/TGridList.h"
#include "platform/data/TClientDataSet.h"
#include "platform/data/TDataSource.h"
#include "platform/data/TSQLConnection.h"

namespace {
constexpr int Pages = 500;
constexpr QSize WindowSize(1400, 900);
const QString TypedName = QStringLiteral("rura kwa");

/// What both sides show.
std::unique_ptr<TClientDataSet> Goods()
{
    static TSQLConnection connection;
    if (!connection.Connected()) {
        connection.SetParams(BenchParams());
        connection.Open();
        SqlWork->SetConnection(&connection);
    }
    return SqlWork->OpenClientDataSet(
        "SELECT symbol, Nazwa, cenaewid, cenazkpnet, cena_minimalna, sww, pkwiu, vat, waga, jednostka, opis, idn "
        "FROM TowrNg");
}

/// The rows as a plain table in memory.
class TPlainModel : public QAbstractTableModel
{
public:
    TPlainModel()
    {
        const auto goods = Goods();
        for (const TField *field : goods->Fields())
            FTitles += field->DisplayLabel();
        for (int row = 0; row < goods->RecordCount(); ++row)
            for (const TField *field : goods->Fields())
                FTexts.push_back(goods->DisplayTextAt(row, field));
    }
    int rowCount(const QModelIndex &) const override { return int(FTexts.size() / FTitles.size()); }
    int columnCount(const QModelIndex &) const override { return int(FTitles.size()); }
    QVariant data(const QModelIndex &index, int role) const override
    {
        return role == Qt::DisplayRole ? FTexts[index.row() * FTitles.size() + index.column()] : QVariant();
    }
    bool setData(const QModelIndex &index, const QVariant &value, int) override
    {
        FTexts[index.row() * FTitles.size() + index.column()] = value.toString();
        Q_EMIT dataChanged(index, index);
        return true;
    }
    QVariant headerData(int section, Qt::Orientation orientation, int role) const override
    {
        return orientation == Qt::Horizontal && role == Qt::DisplayRole ? FTitles[section] : QVariant();
    }

private:
    QStringList FTitles;
    std::vector<QString> FTexts;
};

void Paint(QWidget &view)
{
    static QImage screen(WindowSize, QImage::Format_RGB32);
    view.render(&screen);
}

void Page(QWidget &view)
{
    QKeyEvent down(QEvent::KeyPress, Qt::Key_PageDown, Qt::NoModifier);
    QCoreApplication::sendEvent(&view, &down);
    Paint(view);
}

void Type(QWidget &view)
{
    for (const QChar letter : TypedName) {
        QKeyEvent key(QEvent::KeyPress, 0, Qt::NoModifier, letter);
        QCoreApplication::sendEvent(&view, &key);
        Paint(view);
    }
}

struct TOurs
{
    TOurs() { View.resize(WindowSize); }
    void Show()
    {
        View.SetDataSource(&Source);
        View.show();
        Paint(View);
    }
    void Sort() { View.SortAgent().SortByField("Nazwa"); }
    void Rename(int row, const QString &name)
    {
        Rows->SetRecNo(row + 1);
        Rows->Edit();
        Rows->FieldByName("Nazwa")->SetValue(name);
        Rows->Post();
    }

    std::unique_ptr<TClientDataSet> Rows = Goods();
    TDataSource Source{nullptr, Rows.get()};
    TGridList View;
};

struct TPlain
{
    TPlain()
    {
        View.resize(WindowSize);
        View.setSelectionBehavior(QAbstractItemView::SelectRows);
        Sorted.setSortLocaleAware(true);
    }
    void Show()
    {
        Sorted.setSourceModel(&Rows());
        View.setModel(&Sorted);
        View.show();
        Paint(View);
        View.setCurrentIndex(Sorted.index(0, 1));
    }
    void Sort() { Sorted.sort(1); }
    void Rename(int row, const QString &name) { Sorted.setData(Sorted.index(row, 1), name); }
    static TPlainModel &Rows()
    {
        static TPlainModel rows;
        return rows;
    }

    QSortFilterProxyModel Sorted;
    QTableView View;
};

template <class TSide>
double Show()
{
    TPlain::Rows();
    TSide side;
    return Milliseconds([&] { side.Show(); });
}

template <class TSide>
double Scroll()
{
    TSide side;
    side.Show();
    return Milliseconds([&] {
        for (int page = 0; page < Pages; ++page)
            Page(side.View);
    });
}

template <class TSide>
double Sort()
{
    TSide side;
    side.Show();
    return Milliseconds([&] {
        side.Sort();
        Paint(side.View);
    });
}

template <class TSide>
double Find()
{
    TSide side;
    side.Show();
    side.Sort();
    return Milliseconds([&] { Type(side.View); });
}

/// Each change puts the row elsewhere.
template <class TSide>
double Change()
{
    constexpr int changes = 20;
    TSide side;
    side.Show();
    side.Sort();
    return Milliseconds([&] {
        for (int i = 0; i < changes; ++i) {
            side.Rename(i * 1000, QString(QChar(u'a' + i)) + TypedName);
            Paint(side.View);
        }
    });
}

const TBench Figures[] = {
    {"list: first rows on screen, ms", 1, Show<TOurs>, Show<TPlain>},
    {"list: 500 pages down, ms", 1, Scroll<TOurs>, Scroll<TPlain>},
    {"list: sorting by name, ms", 1, Sort<TOurs>, Sort<TPlain>},
    {"list: eight letters typed, ms", 1, Find<TOurs>, Find<TPlain>},
    {"list: 20 names changed in the sorted column, ms", 1, Change<TOurs>, Change<TPlain>},
};
} // namespace
