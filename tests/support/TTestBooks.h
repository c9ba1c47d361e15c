#pragma once

/// Fails the test for every rule of the books that the shared test server's company now breaks, and shows the rows.
/// Every story ends with it. The rules stand in database/tests/books/, a file for each area.
void ExpectBooksInOrder();
