#pragma once

#include <QStringList>

#include <functional>
#include <vector>

class TDataSet;
class TField;

/// What a list hands over to be written: its columns and the rows it shows, in the order in which they are read.
struct TExportedRows
{
    struct TColumn
    {
        TField *Field;
        QString Title;
        std::function<QString(int row)> Text = {}; // where the list shows other texts than the field gives
    };
    /// A row, or the heading or footer of a group with what it says of each column.
    struct TLine
    {
        int Row; // its place in the dataset; -1: a heading
        int Level = 0;
        QStringList Texts = {};
    };

    TDataSet *DataSet = nullptr;
    std::vector<TColumn> Columns;
    std::vector<TLine> Lines;

    /// All rows of a dataset, by the columns it shows.
    static TExportedRows Of(TDataSet &dataSet);
};

/// The formats, as the user is offered them. The numbers are stored and used by other programs' settings.
enum TExportType { etHTML, etXML, etExcel, etWord, etText, etCSV, etTab, etRTF, etClipboard, etDIF, etSYLK };

/// Writes the rows of lists into files and onto the clipboard. Null while nobody does.
class IDBExport
{
public:
    virtual ~IDBExport() = default;

    /// Asks for format and file; false when the user changed his mind.
    virtual bool Run(const TExportedRows &rows) = 0;
    /// In that format. Asks for the file, or whether it is only to be looked at; false when the user gave up.
    virtual bool RunAs(const TExportedRows &rows, TExportType type, bool mayBeViewed) = 0;
    /// Into a file, which takes its name when it is complete.
    virtual void Execute(const TExportedRows &rows, TExportType type, const QString &fileName) = 0;
};

extern IDBExport *DBExport;
