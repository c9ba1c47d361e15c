#pragma once

struct TKpirYear;

/// What the accountant adds to the book of a year: stock, insurance, deductions. Kept for the next time. False when he
/// gave up.
bool EditKpirYear(int year, TKpirYear &values);
