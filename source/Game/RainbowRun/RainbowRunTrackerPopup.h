/*
 * Declares a popup that shows a header, a body text and particle effects, and reports its closing
 * to the run's model. The keys below come in pairs: the win texts are for a beaten record, and the
 * first texts for every other case.
 */
#pragma once

#include "Game/UI/BasePopup.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Drawing/ParticleSystem.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using RainbowRunTrackerPopupConfig = PlainPopupConfig<CanvasViewType::RAINBOW_RUN_TRACKER>;

// Tells how far a rainbow run has gone. Closing the popup in any way ends the run.
class RainbowRunTrackerPopup final : public BasePopup<RainbowRunTrackerPopupConfig> {
public:
    static constexpr std::string_view WIN_HEADER = "rrt_popup_win_header";
    static constexpr std::string_view WIN_BODY = "rrt_popup_win_body";
    static constexpr std::string_view FIRST_HEADER = "rrt_popup_first_header";
    static constexpr std::string_view FIRST_BODY = "rrt_popup_first_body";

    void BindComponents() override;
    void UnbindComponents() override;
    void Close() override;

    static void Describe(TypeDescription<RainbowRunTrackerPopup> type);

private:
    Ref<Label> PopupHeaderText;
    Ref<Label> PopupBodyText;
    // Played when the popup is bound and stopped when it is unbound.
    std::vector<Ref<ParticleSystem>> particleSystems;
};

}
