#pragma once

#include "integration/outside/C_OutsideDatabase.h"
#include "platform/data/TSqlText.h"

/// Moves the plate details of one sub-order to the outside nesting system, and what was laid out there back. Which
/// details those are, and what becomes of the results, pr_Aster_Tool decides.
///
/// Every step looks first for what is there already, by the keys of our details (detGUID) and the article's. So
/// whatever was cut off is begun again, and adds no row twice. The outside database numbers its own rows.
class TDAster
{
public:
    TDAster();

    QString CaseGUID;

    /// Adds the columns for our keys, where they are missing, and makes room for our marks.
    void UpgradeAsterSchema();

    // Export, in this order
    void InitExchange();
    void SyncArticle();
    void PrepareExport();
    /// All of it, or nothing.
    void ExportParts();

    /// After SyncArticle.
    void ImportNesting();

    void CloseAsterConnections();

    // What the wizard shows
    TSqlText ArticleRows() const;
    TSqlText PartRows() const;
    /// As they stand in the outside database.
    TSqlText AsterPartRows();
    TSqlText GeometryRows() const;

private:
    struct TPart;
    struct TParts;

    TSqlText AsterTool(const char *action) const;
    void RunAsterTool(const char *action) const;
    TOutsideRows OfArticle(const QString &sql);

    void WidenMarks();
    void SyncMaterials();
    TParts Parts() const;
    void ExportDetails(const TParts &parts);
    void ExportGeometry(const TParts &parts);
    void ExportContours();

    TOutsideDatabase FOutside;
    int FArticleIndex = 0;
};

/// The data source as people may see it: of a whole connection string only the database.
QString AsterDatabaseName();
/// Has the user choose another file, for the exchanges that begin on this workstation from now on.
bool ChooseAsterDatabase();

/// The contour of a rectangle as the nesting system stores it: five points of a flag and two coordinates.
QByteArray RectangleContour(double width, double height);
