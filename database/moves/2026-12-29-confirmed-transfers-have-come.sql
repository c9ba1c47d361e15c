-- Transfers that were confirmed as a whole.
UPDATE crm_commisions SET Progress = 100, pr_ilosc_work = pr_ilosc
  WHERE Rodzaj = 14 AND PodRodzaj IN (4, 8, 9) AND `Status` = 3 AND Progress < 100;
