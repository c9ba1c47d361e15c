-- They had none, and the common mask would give them those of other documents.
UPDATE operdoc SET mask = 'PRD/%NNNNN/%YYYY' WHERE rodzaj = 64 AND mask = '%NNNNNN/%YYYY';
