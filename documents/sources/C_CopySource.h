#pragma once

#include "documents/engine/C_NgPo.h"

/// What a document takes over from one that stands elsewhere, such as in a file: all of it, and its key, by which it is
/// known when it comes again.
class TCopySource : public IDocumentSource
{
public:
    TCopySource(const TDataSet &header, TDataSet &positions) : FHeader(header), FPositions(positions) {}

    /// Of its own kind or another one. Raises when it has been taken in before.
    TNgTransact Start(std::optional<int> kind = {}) const;
    bool FillDocument(TOpenMode mode, TINgPoCOM &document) override;

private:
    const TDataSet &FHeader;
    TDataSet &FPositions;
};
