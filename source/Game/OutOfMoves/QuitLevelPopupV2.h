#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class AbstractProgressBadge;

// The texts and the animator of the QuitLevelPopupV2.
class QuitLevelPopupChildView final : public Component {
public:
    using Badges = std::vector<Ref<AbstractProgressBadge>>;

    Label &TitleText() const { return *titleText; }
    Label &YesText() const { return *yesText; }
    Label &NoText() const { return *noText; }
    Hostside::Animator &Animator() const { return *animator; }

    void SetEventProgressBadges(Badges badges) { eventProgressBadges = std::move(badges); }
    // Destroys the badges' scene objects.
    void CleanupProgressBadges();

    static void Describe(TypeDescription<QuitLevelPopupChildView> type);

private:
    Ref<Label> titleText;
    Ref<Label> yesText;
    Ref<Label> noText;
    Ref<Hostside::Animator> animator;
    Badges eventProgressBadges;
};

// Asks whether the player really wants to leave the level, and shows what is at stake. The childCanvasView is shown and
// bound together with the popup.
class QuitLevelPopupV2 final : public BasePopup<> {
public:
    void ShowView() override;
    void RefreshView() override;
    void BindComponents() override;
    void UnbindComponents() override;
    void Affirmative() override;
    void Close() override;

    static void Describe(TypeDescription<QuitLevelPopupV2> type);

protected:
    bool Setup() override;
    // Has the taps on every button reported to analytics.
    void AttachOnClickListenerToAllButtons() override;

private:
    Ref<Norvex::CanvasView> childCanvasView;
    Ref<QuitLevelPopupChildView> childView;
    // An object with an IDesperateBuyPopupsBannerManager, or null.
    Ref<SceneObject> bannerManager;

    // Whether the player has answered. Further taps are ignored then, because an advert may come before the popup
    // closes.
    bool isAnswered = false;
};

}
