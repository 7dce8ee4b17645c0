#pragma once

#include "Game/EventKit/Pvp/BasicPVPModel.h"
#include "Game/EventKit/Pvp/PVPAnimationSequence.h"
#include "Game/EventKit/Pvp/PVPPopup.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/BusHandlers.h"

namespace Norvex {
struct PVPControllerGetGroupComplete;
}

namespace Tarrowby {

// A component of the competition that must know when its ranking has shown how it ended.
class IPvpEndObserver {
public:
    virtual ~IPvpEndObserver() = default;
    virtual void OnEndShown() = 0;
};

// How the player stands in a competition. When it has moved in, its parts play one after the other, and only then it
// takes touches; rewards that were won within it follow. After the competition's end it gives way to another popup.
class PVPLeaderboardPopup : public PVPPopup<BasicPVPModel> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    void Close() override;
    // Designers wire it to a button.
    void ShowInfoPopup();

    static void Describe(TypeDescription<PVPLeaderboardPopup> type);

protected:
    void PreComponentSetup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;
    // When it is closed.
    virtual bool MustShowEnd() const;

private:
    using PopupTemplate = Ref<ScriptableEventPopupConfig<>>;

    void OnSequenceComplete();
    void OnGroupComplete(Norvex::PVPControllerGetGroupComplete &event);
    // The servers have told how the group stands, maybe for the first time since the start.
    void ShowNewStanding();
    void SetTakesTouches(bool takes);
    // False where there is none, or it may not open.
    bool Open(const PopupTemplate &popup);

    PopupTemplate infoPopupConfig;
    PopupTemplate endEventPopupConfig;
    Ref<CanvasGroup> touchGroup;
    bool useRewardPopup = true;
    // In place of the usual one, if it is one for rewards.
    Ref<ScriptablePopupConfig<>> rewardPopupOverrideConfig;

    PVPAnimationSequence sequence;
    // Its rows have moved, and the group is another one than they show.
    bool isAtRest = false;
    bool hasNewStanding = false;
    Norvex::BusHandlers groupHandlers;
    bool closeWithEndEventPopup = false;
};

// Goes by the event's standardized layer.
class StandardizedPvpPopup : public PVPPopup<BasicPVPModel> {
public:
    // May be none.
    Norvex::IStandardizedEventLayer *StandardizedEventLayer() const {
        return Norvex::IStandardizedEventLayer::GetLayerFromModel(PvpModel());
    }
    static void Describe(TypeDescription<StandardizedPvpPopup> type);
};

// For popups that are laid out twice. Its parts have the model, whichever way the screen is held.
class PVPRotatingPopup : public BaseAutoRotatingEventPopup<PVPPopupConfig> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;

    static void Describe(TypeDescription<PVPRotatingPopup> type);

protected:
    void Initialize() override;
    virtual void PreComponentSetup() {}
    virtual void PostComponentSetup() {}
    BasicPVPModel *PVPModel() const { return dynamic_cast<BasicPVPModel *>(Model()); }

private:
    Ref<PVPComponentDriver> pvpComponentDriver;
};

}
