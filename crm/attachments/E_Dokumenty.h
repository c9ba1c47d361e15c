#pragma once

#include "framework/editors/TEData.h"

class TFRFileCntr;
class TShlEDokumenty;

/// The card of a document. A new one may be given several files, which all get what is said here.
class TEDokumenty : public TEData
{
public:
    explicit TEDokumenty(TShlEDokumenty &record);

protected:
    void Describe(TEditorPages &pages) override;
    void AfterFormShow() override;

private:
    TFormElement Source();
    void ChooseFiles();
    void TakeFiles(const QStringList &paths);

    TShlEDokumenty &FRecord;
    TFRFileCntr *FFiles = nullptr;
};
