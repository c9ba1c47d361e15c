-- Companies that still have the texts that were delivered get them without their mistakes, and the farmer's whole statement.
UPDATE IReg SET ValueX = 'Sprzedawca zastrzega sobie prawo naliczania kar umownych w wysokości 0,5% dziennie. Za dzień zapłaty uważa się dzień wpływu należności na konto bankowe lub do kasy firmy.'
  WHERE idkey = 'Uwagi1' AND ValueX LIKE 'Sprzedawca zastrzega sobie prawo naliczanie kar umownych w wysokości 0,5\% dziennie. Za każdy dzień płatności uważa się%';
UPDATE IReg SET ValueX = 'Oświadczam, że jestem rolnikiem ryczałtowym zwolnionym od podatku od towarów i usług na podstawie art. 43 ust. 1 pkt 3 ustawy o podatku od towarów i usług.'
  WHERE idkey = 'Tresc oswiadczenia na FV_RR' AND ValueX = 'Oświadczam, że jestem rolnikiem ryczałtowym';
