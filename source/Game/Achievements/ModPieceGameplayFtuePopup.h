#pragma once

#include "Game/Achievements/ModPieceGameplayFtuePopupConfig.h"
#include "Game/UI/BasePopup.h"

#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

// Explains the pieces that go off at a tap. It has a view for each piece, and for the start and the end of the guide.
class ModPieceGameplayFtuePopup final : public BasePopup<ModPieceGameplayFtuePopupConfig> {
public:
    static constexpr std::string_view START_EVENT = "START_BOOKEND";
    static constexpr std::string_view END_EVENT = "END_BOOKEND";
    static constexpr std::string_view FORCE_END_EVENT = "FORCE_END_BOOKEND";
    static constexpr std::string_view BEE = "BEE";
    static constexpr std::string_view BOMB_BREAKER = "BOMB_BREAKER";
    static constexpr std::string_view RAINBOW_CAKE = "RAINBOW_CAKE";
    static constexpr std::string_view LINE_BREAKER = "LINE_BREAKER";
    static constexpr std::string_view BEE_MAIN_VIEW = "BEE_MAIN";
    static constexpr std::string_view BOMB_BREAKER_MAIN_VIEW = "BOMB_BREAKER_MAIN";
    static constexpr std::string_view RAINBOW_CAKE_MAIN_VIEW = "RAINBOW_CAKE_MAIN";
    static constexpr std::string_view LINE_BREAKER_MAIN_VIEW = "LINE_BREAKER_MAIN";
    // The suffix that turns a piece's name into the name of its main view.
    static constexpr std::string_view MAIN_VIEW = "_MAIN";

    void Continue();
    // Called at the end of the clip that brings the next view in.
    void DisableLastFtue() { EnableTutorialView(lastFtue, false); }

    void Display() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<ModPieceGameplayFtuePopup> type);

protected:
    void OnCreated() override;
    bool Setup() override;

private:
    // The name of the main view of the piece at this index of surfacingOrder. Empty if there is none.
    std::string MainViewAt(size_t index) const;
    // Shows or hides the view of this name. Returns false if there is none.
    bool EnableTutorialView(std::string_view name, bool show);
    void HideAllViews();

    Ref<CanvasGroup> startEventCanvasGroup, endEventCanvasGroup, forceEndEventCanvasGroup;
    Ref<CanvasGroup> beeViewCanvasGroup, bombBreakerViewCanvasGroup, rainbowCakeViewCanvasGroup,
        lineBreakerViewCanvasGroup;
    Ref<CanvasGroup> beeMainViewCanvasGroup, bombBreakerMainViewCanvasGroup, rainbowCakeMainViewCanvasGroup,
        lineBreakerMainViewCanvasGroup;

    std::map<std::string_view, Ref<CanvasGroup>> canvasGroups;
    std::string currentFtue;
    std::string nextFtue;
    std::string lastFtue;
    std::vector<Value> surfacingOrder;
    size_t surfacingIndex = 0;
};

}
