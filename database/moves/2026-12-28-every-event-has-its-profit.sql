-- Only offers had one. A contract may have its orders' costs as its own, from where they were added to it once more.
UPDATE crm_commisions SET kwota_zysk = -koszt_calkowity WHERE koszt_calkowity <> 0 AND NOT (Rodzaj = 11 AND PodRodzaj = 1);
