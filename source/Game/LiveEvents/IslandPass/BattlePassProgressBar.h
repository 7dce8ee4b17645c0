#pragma once

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class BattlePassMainQuestModel;
class FillSlicedImageWithOffsets;

// Shows how far the player has come towards the next tier of the pass.
class BattlePassProgressBar final : public Component {
public:
    void Setup(const BattlePassMainQuestModel &pass) const;

    static void Describe(TypeDescription<BattlePassProgressBar> type);

private:
    Ref<Label> progressText;
    Ref<FillSlicedImageWithOffsets> fillImage;
    // The number of the next tier.
    Ref<Label> rankText;
};

}
