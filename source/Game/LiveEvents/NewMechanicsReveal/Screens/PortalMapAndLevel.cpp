#include "Game/Hud/Banners/InGameBannerBinders.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsRevealQuestModel.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// While the event's portal is open, tells at the start of a level whether this level counts for the event.
class NewMechanicsRevealInLevelBannerBinder final : public DropDownInGameBannerBinder {
public:
    void Animate(const Action &onAnimComplete) override {
        Setup();
        DropDownInGameBannerBinder::Animate(onAnimComplete);
    }

    static void Describe(TypeDescription<NewMechanicsRevealInLevelBannerBinder> type) {
        using Self = NewMechanicsRevealInLevelBannerBinder;
        type.Base<DropDownInGameBannerBinder>()
            .Fields<&Self::bannerImage, &Self::noNewGameplayOnSideContentSprite, &Self::bannerText>();
    }

private:
    void Setup() const {
        const auto *const portal =
            dynamic_cast<NewMechanicsRevealQuestModel *>(INewMechanicsRevealQuestModel::Current());
        if (!portal || !portal->IsPortalOpen() || !portal->Localization())
            return;
        const bool countsHere = portal->AllowedInCurrentWorld();
        const NewMechanicsLocalizationKeys &keys = *portal->Localization();
        bannerImage->SetSprite(
            (countsHere ? portal->Assets().OpenPortalInGameKeepOpenSprite : noNewGameplayOnSideContentSprite).Get());
        bannerText->SetText(Norvex::Services::Translation()->Translate(
            countsHere ? keys.openPortalInGameActiveToastKey : keys.openPortalInGameButNotActiveToastKey));
    }

    Ref<Image> bannerImage;
    Ref<Sprite> noNewGameplayOnSideContentSprite;
    Ref<Label> bannerText;
};
DESCRIBED_TYPE(NewMechanicsRevealInLevelBannerBinder, "Tarrowby.NewMechanicsRevealInLevelBannerBinder")

// Plays how the portal closes. Designers choose in the template what calls Play.
class NewMechanicsRevealTryAgainPortalClosingAnimation final : public Component {
public:
    void Play() {
        Host()->SetActive(true);
        portalAnimation->Stop();
        portalAnimation->Play(closePortalAnimationClip->Name());
    }
    // Does nothing: the clip is also used by popups, which need this call.
    void AnimationPortalOver() {}

    static void Describe(TypeDescription<NewMechanicsRevealTryAgainPortalClosingAnimation> type) {
        using Self = NewMechanicsRevealTryAgainPortalClosingAnimation;
        type.Base<Component>()
            .Fields<&Self::portalAnimation, &Self::closePortalAnimationClip>()
            .Methods<&Self::Play, &Self::AnimationPortalOver>();
    }

private:
    Ref<ClipPlayer> portalAnimation;
    Ref<AnimationClip> closePortalAnimationClip;
};
DESCRIBED_TYPE(NewMechanicsRevealTryAgainPortalClosingAnimation,
               "Tarrowby.NewMechanicsRevealTryAgainPortalClosingAnimation")

}
