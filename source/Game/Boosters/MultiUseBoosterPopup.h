#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Validators/Cooldowns.h"

#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

struct MultiUseBoosterPopupConfig : Norvex::PopupConfig {
    MultiUseBoosterPopupConfig() { type = CanvasViewType::MULTI_USE_BOOSTER; }
    MultiUseBoosterPopupConfig(std::string bodyTextKey, std::vector<Ref<CooldownDefinition>> cooldowns,
                               Ref<Sprite> bgSprite)
        : MultiUseBoosterPopupConfig() {
        BodyTextKey = std::move(bodyTextKey);
        Cooldowns = std::move(cooldowns);
        BgSprite = std::move(bgSprite);
    }
    static void Describe(TypeDescription<MultiUseBoosterPopupConfig> type);

    std::string BodyTextKey;
    // The pauses before the popup may come again. They begin when it is shown.
    std::vector<Ref<CooldownDefinition>> Cooldowns;
    // May be null.
    Ref<Sprite> BgSprite;
};

// Tells that a booster may be used more than once in an attempt.
class MultiUseBoosterPopup final : public BasePopup<MultiUseBoosterPopupConfig> {
public:
    void Display() override;

    static void Describe(TypeDescription<MultiUseBoosterPopup> type);

protected:
    bool Setup() override;

private:
    Ref<Label> bodyText;
    Ref<Image> bg;
    Ref<Image> mainImage;
    Ref<Sprite> defaultMainImageSprite;
    Ref<Sprite> newGameplayMainImageSprite;
};

}
