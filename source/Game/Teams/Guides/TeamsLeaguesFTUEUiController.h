#pragma once

#include "Game/Teams/ClubsBindable.h"
#include "Game/UI/Pages/PagedNavigationManager.h"

#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Hostside/Canvas/Image.h"

namespace Tarrowby {

class LeaguesConfig;

// The guide to the leagues' tab. A scrim darkens all but what the current step explains. A player who leaves the page
// sees the guide again the next time.
class TeamsLeaguesFTUEUiController final : public Norvex::AbstractBindableComponent {
public:
    enum TeamsLeaguesFTUEType : int32_t { NONE, RIBBONS, ADVANCEMENT, BENEFITS };
    static constexpr int32_t PROCESS_POPUP = 0;
    // The types of images that the steps show, in the order of the steps.
    static constexpr std::string_view IMG_RIBBON = "img_ribbon";
    static constexpr std::string_view IMG_ADVANCEMENT = "img_advancement";
    static constexpr std::string_view IMG_BENEFIT = "img_benefit";

    static bool IsFTUERequestValid(const Teams &teamsState, const ClubsConfig &clubConfig,
                                   const LeaguesConfig &leaguesConfig, int32_t process);

    bool CanShowFTUE(TeamsLeaguesFTUEType type) const;
    void TryShowFTUE(TeamsLeaguesFTUEType type);
    void ShowFTUE(TeamsLeaguesFTUEType type);
    void HideCurrentFTUE();
    void Continue();

    void Bind() override {}
    void Unbind() override;

    // Adds an image that isn't darkened during the step of this type. Unknown types are ignored.
    void AddFtueCutoutImage(std::string_view type, Image *image);
    void ClearFtueImages(std::string_view type);
    void ClearAllFtueImages();

    void AddShowFTUECutouts(const std::vector<Ref<Image>> &images, const std::vector<Ref<Button>> &buttons,
                            bool showCutout);
    void RemoveHideFTUECutouts(const std::vector<Ref<Image>> &images, const std::vector<Ref<Button>> &buttons,
                               bool hideCutout);

    static void Describe(TypeDescription<TeamsLeaguesFTUEUiController> type);

protected:
    void OnCreated() override;

private:
    struct Step {
        Ref<SceneObject> object;
        // Frames the explanation.
        Ref<Image> box;
        std::string_view kind;
    };

    void OnAboutToShowLeagues();
    void OnShowLeagues() { TryShowFTUE(RIBBONS); }
    void OnClickContinue() { Continue(); }
    std::vector<Ref<Image>> *ImagesOf(std::string_view kind);

    Ref<AbstractPagedNavigationManager> pageNavigationManager;
    Ref<ClubsBindable> clubsBindable;
    Ref<Button> continueOverlayButton;
    Ref<Norvex::CutoutScrimBinding> cutoutScrimBinding;
    Ref<SceneObject> ribbonsFTUEObject;
    Ref<SceneObject> advancementFTUEObject;
    Ref<SceneObject> benefitsFTUEObject;
    Ref<Image> ribbonFTUEBoxImage;
    Ref<Image> advancementFTUEBoxImage;
    Ref<Image> benefitsFTUEBoxImage;
    Ref<Label> ftueRibbonText;
    Ref<Label> ftueRankText;
    Ref<Label> ftueBenefitsText;

    std::map<TeamsLeaguesFTUEType, Step> sceneObjectAccessor;
    std::map<std::string_view, std::vector<Ref<Image>>> images{
        {IMG_RIBBON, {}}, {IMG_ADVANCEMENT, {}}, {IMG_BENEFIT, {}}};
    TeamsLeaguesFTUEType currentStep = NONE;
};

}
