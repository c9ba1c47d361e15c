#include "support/TSteelStory.h"

class BufferedSteel : public TSteelStory
{
};

TEST_F(BufferedSteel, TheSameKeysGiveTheSameGrosz)
{
    Run(true);
}
