#include "support/TSteelStory.h"

class SteelStory : public TSteelStory
{
};

TEST_F(SteelStory, BoughtInEuroMovedAndSoldAtTwoRates)
{
    Run(false);
}
