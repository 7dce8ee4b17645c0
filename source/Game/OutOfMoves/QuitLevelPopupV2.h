#pragma once

#include "Game/UI/BasePopup.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class AbstractProgressBadge;

// The words and the picture of the question.
class QuitLevelPopupChildView final : public Component {
public:
    using Badges = std::vector<Ref<AbstractProgressBadge>>;

    Label &TitleText() const { return *titleText; }
    Label &YesText() const { return *yesText; }
    Label &NoText() const { return *noText; }
    Hostside::Animator &Animator() const { return *animator; }

    void SetEventProgressBadges(Badges badges) { eventProgressBadges = std::move(badges); }
    // Destroys their objects.
    void CleanupProgressBadges();

    static void Describe(TypeDescription<QuitLevelPopupChildView> type);

private:
    Ref<Label> titleText;
    Ref<Label> yesText;
    Ref<Label> noText;
    Ref<Hostside::Animator> animator;
    Badges eventProgressBadges;
};

// Asks whether the player really wants to leave the level, and shows what is at stake as the offer of more moves does.
// That is a view of its own, which shows and binds with the popup.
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
    // Without exception.
    void AttachOnClickListenerToAllButtons() override;

private:
    Ref<Norvex::CanvasView> childCanvasView;
    Ref<QuitLevelPopupChildView> childView;
    // Has an IDesperateBuyPopupsBannerManager.
    Ref<SceneObject> bannerManager;

    // An advert may lie between the answer and the end.
    bool isAnswered = false;
};

}
