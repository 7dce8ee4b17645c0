#pragma once

#include "Game/UI/Guides/FtueBuilder.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class ColorScrambleMainPopup;

// The three guides of the shop window: "intro" has the player place a cupcake and take it back, "fail" and "success"
// follow the first wrong and the first right guess.
class ColorScrambleMainPopupFtueController final : public FtueBuilder {
public:
    static constexpr std::string_view HELP_GRANDPA_KEY = "oopsieDaisies_introFTUE";
    static constexpr std::string_view NEED_POTS_KEY = "oopsieDaisies_potsFTUE";
    static constexpr std::string_view PLACE_POT_KEY = "oopsieDaisies_tapFTUE_1";
    static constexpr std::string_view RETURN_POT_KEY = "oopsieDaisies_tapFTUE_2";
    static constexpr std::string_view FIND_PATTERN_KEY = "oopsieDaisies_rewardFTUE";
    static constexpr std::string_view TRY_AGAIN_KEY = "oopsieDaisies_wrongFTUE";
    static constexpr std::string_view KEEP_GOING_KEY = "oopsieDaisies_endFTUE";

    void Initialize();

    static void Describe(TypeDescription<ColorScrambleMainPopupFtueController> type);

protected:
    int32_t FtueStepCount() const override;
    void SetupFtueStep(const std::string &ftueId, int32_t stepIndex) override;
    void CleanupFtueStep(const std::string &ftueId, int32_t stepIndex) override;

private:
    void Say(const Ref<SceneObject> &tooltip, const Ref<Label> &text, std::string_view key);
    void Point(const Ref<SceneObject> &hand, const Ref<Animator> &handAnimator, NameHash trigger,
               int32_t sortingOffset);
    void LightCurrentRow();
    void HideAll() const;

    Ref<ColorScrambleMainPopup> popup;
    Ref<SceneObject> topTooltip;
    Ref<Label> topTooltipText;
    Ref<SceneObject> centerTooltip;
    Ref<Label> centerTooltipText;
    Ref<SceneObject> bottomTooltip;
    Ref<Label> bottomTooltipText;
    Ref<SceneObject> topPointerHand;
    Ref<Animator> topPointerHandAnimator;
    Ref<SceneObject> bottomPointerHand;
    Ref<Animator> bottomPointerHandAnimator;
    Ref<SceneObject> tokenCounter;
    // The preview of the reward, and the cupcakes to take.
    Ref<SceneObject> reward;
    Ref<SceneObject> selectionArea;
};

}
