/*
 * Decides where the event's assets appear while its timed bonus applies to the level, and takes
 * the play button's icon away afterwards. The component answers for each place that asks; the icon
 * checks the bonus every second from activation on and requests a new layout when it has ended.
 */
#include "Game/EventKit/Components/EventBindableObjectComponent.h"
#include "Game/LiveEvents/HoneyWords/IHintWordsQuestModel.h"

#include "Engine/Services/SecondTicker.h"
#include "Foundation/Describe.h"

// The parts of the word event that other screens show while its timed bonus runs.
namespace Tarrowby {

class HintWordsBindableAssetsComponent final : public EventBindableObjectComponent {
public:
    static void Describe(TypeDescription<HintWordsBindableAssetsComponent> type) {
        type.Base<EventBindableObjectComponent>();
    }

private:
    bool ShouldProvideAssetForManager(const ModelBindableObjectManager &manager) const override {
        const auto *model = ActiveModel<IHintWordsQuestModel>();
        if (!model)
            return false;
        // The play button needs only the bonus. Elsewhere the place must be a banner of the offer,
        // and the banner must be enabled in the model too.
        if (manager.Location() == BindableObjectLocation::PLAY_BUTTON_ICON)
            return model->BonusAppliesToCurrentLevel(false);
        return IsBannerOfOffer(manager) && model->BonusDBBannerEnabled() && model->BonusAppliesToCurrentLevel(true);
    }
};

// The icon on the play button. It is removed when the bonus is over.
class HintWordsBonusIcon final : public Norvex::AbstractModelBindableObject<IHintWordsQuestModel> {
public:
    void Activate() override {
        AbstractModelBindableObject::Activate();
        Norvex::SecondTicker::Follow({this, &HintWordsBonusIcon::OnSecond});
    }
    // Undoes Activate in reverse order. OnSecond may have left the ticker already, so this can be
    // the second Leave for one activation.
    void Deactivate() override {
        Norvex::SecondTicker::Leave({this, &HintWordsBonusIcon::OnSecond});
        AbstractModelBindableObject::Deactivate();
    }

    static void Describe(TypeDescription<HintWordsBonusIcon> type) {
        type.Base<Norvex::AbstractModelBindableObject<>>();
    }

private:
    void OnSecond() {
        // A missing model counts as the end of the bonus. Leaving the ticker first keeps the
        // layout request from being repeated every second.
        if (Model && Model->BonusActivated())
            return;
        Norvex::SecondTicker::Leave({this, &HintWordsBonusIcon::OnSecond});
        RequestLayoutUpdate();
    }
};

DESCRIBED_TYPE(HintWordsBindableAssetsComponent, "Tarrowby.HintWordsBindableAssetsComponent")
DESCRIBED_TYPE(HintWordsBonusIcon, "Tarrowby.HintWordsBonusIcon")

}
