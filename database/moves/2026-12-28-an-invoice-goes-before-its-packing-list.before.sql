-- The printout of both had the packing list alone.
UPDATE rep_sekcje SET file = 'RFV_1L.fr3' WHERE scenario = 'STZTMGZM_FV_SPEC' AND lp = 1 AND file = 'R_FVSpec.fr3';
