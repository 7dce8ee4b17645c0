/*
 * Fills a popup with the text and background from its config and shows it with one of two main
 * images. A popup sequence reaches it through MultiUseBoosterPopupData, which builds the config.
 * Setup copies the config into the controls and resets the cooldowns; Display then picks the main
 * image by the kind of gameplay.
 */
#include "Game/Boosters/MultiUseBoosterPopup.h"

#include "Game/Player/LevelUtil.h"
#include "Game/UI/Sequences/SequencedPopup.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

bool MultiUseBoosterPopup::Setup() {
    Config().useSnapshotBackground = false;
    LabelTextUtility::SetKeyOrTemplate(bodyText, Config().BodyTextKey);
    bg->SetSprite(Config().BgSprite.Get());
    // The sprite is optional. With none, the image is switched off instead of being drawn without
    // a picture.
    bg->SetEnabled(bool(Config().BgSprite));
    for (const Ref<CooldownDefinition> &cooldown : Config().Cooldowns)
        cooldown->Reset();
    return true;
}

void MultiUseBoosterPopup::Display() {
    BasePopup::Display();
    // Chosen at each Display and not in Setup, so the picture fits the state at the moment of
    // showing.
    mainImage->SetSprite(
        (LevelUtil::IsInLevelNewGameplay() ? newGameplayMainImageSprite : defaultMainImageSprite).Get());
}

void MultiUseBoosterPopupConfig::Describe(TypeDescription<MultiUseBoosterPopupConfig> type) {
    using Self = MultiUseBoosterPopupConfig;
    type.Base<PopupConfig>().Fields<&Self::BodyTextKey, &Self::Cooldowns, &Self::BgSprite>();
}
void MultiUseBoosterPopup::Describe(TypeDescription<MultiUseBoosterPopup> type) {
    type.Base<BasePopup>()
        .Fields<&MultiUseBoosterPopup::bodyText, &MultiUseBoosterPopup::bg, &MultiUseBoosterPopup::mainImage,
                &MultiUseBoosterPopup::defaultMainImageSprite, &MultiUseBoosterPopup::newGameplayMainImageSprite>();
}
// The entry of a popup sequence that opens the popup, with its text.
class MultiUseBoosterPopupData final : public SequencedPopup {
public:
    std::shared_ptr<Norvex::PopupConfig> CreatePopupConfig(const SequenceContext &) override {
        // The cooldowns are inherited, so only the text key and the sprite are declared and
        // described here. The constructor takes its arguments by value, which leaves this entry's
        // own values intact.
        return std::make_shared<MultiUseBoosterPopupConfig>(bodyTextKey, cooldowns, bgSprite);
    }

    static void Describe(TypeDescription<MultiUseBoosterPopupData> type) {
        using Self = MultiUseBoosterPopupData;
        type.Base<SequencedPopup>().Fields<&Self::bodyTextKey, &Self::bgSprite>();
    }

private:
    std::string bodyTextKey;
    Ref<Sprite> bgSprite;
};
DESCRIBED_TYPE(MultiUseBoosterPopupData, "Tarrowby.MultiUseBoosterPopupData")
DESCRIBED_TYPE(ScriptableSequencedPopup<MultiUseBoosterPopupData>, "Tarrowby.ScriptableSequencedMultiUseBoosterPopup")

DESCRIBED_TYPE(MultiUseBoosterPopupConfig, "Tarrowby.MultiUseBoosterPopupConfig")
DESCRIBED_TYPE(MultiUseBoosterPopup, "Tarrowby.MultiUseBoosterPopup")

}
