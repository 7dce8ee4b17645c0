#pragma once

#include "Game/Levels/VariantDefinitionNameReference.h"
#include "Game/UI/Sprites/ImageExtensions.h"

namespace Tarrowby {

class IPetsTokenSubQuestModel;

// A small bar for one kind of tokens, in the look of that kind.
class PetTokenProgressBar final : public Component {
public:
    struct SpriteVariant {
        static void Describe(TypeDescription<SpriteVariant> type);

        VariantDefinitionNameReference Variant;
        WeakReference TokenSprite;
        WeakReference FillSprite;
    };

    void Setup(const IPetsTokenSubQuestModel &quest);

    static void Describe(TypeDescription<PetTokenProgressBar> type);

private:
    Ref<Image> tokenImage;
    // The filled part, whose right edge follows the progress.
    Ref<Image> fillImage;
    // The part of the bar that is filled even without progress, from 0 to 1.
    float minValue = 0;
    std::vector<SpriteVariant> spriteVariants;

    LatestSprite tokenSprite;
    LatestSprite fillSprite;
};

}
