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

// A component of a competition that is told when the ranking has shown the final result.
class IPvpEndObserver {
public:
    virtual ~IPvpEndObserver() = default;
    virtual void OnEndShown() = 0;
};

// The popup with a competition's ranking. When it has moved in, its components play their animations one after the
// other. After that it takes touches, and shows the rewards from AddCustomRewardSourcesInLeaderboard. Closing it after
// the competition's end opens the popup with the result.
class PVPLeaderboardPopup : public PVPPopup<BasicPVPModel> {
public:
    void OnShowComplete() override;
    void OnHideComplete() override;
    void Close() override;
    // Called by a button that designers connect.
    void ShowInfoPopup();

    static void Describe(TypeDescription<PVPLeaderboardPopup> type);

protected:
    void PreComponentSetup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;
    // Whether closing this popup opens the one with the competition's result.
    virtual bool MustShowEnd() const;

private:
    using PopupTemplate = Ref<ScriptableEventPopupConfig<>>;

    void OnSequenceComplete();
    void OnGroupComplete(Norvex::PVPControllerGetGroupComplete &event);
    // Shows the standing that the servers have sent, if it isn't shown yet.
    void ShowNewStanding();
    void SetTakesTouches(bool takes);
    // Returns false if the popup is null or may not open.
    bool Open(const PopupTemplate &popup);

    PopupTemplate infoPopupConfig;
    PopupTemplate endEventPopupConfig;
    Ref<CanvasGroup> touchGroup;
    bool useRewardPopup = true;
    // Replaces the usual reward popup. Ignored unless its Config() is a UnifiedRewardPopupConfig.
    Ref<ScriptablePopupConfig<>> rewardPopupOverrideConfig;

    PVPAnimationSequence sequence;
    // isAtRest: the rows have stopped moving. hasNewStanding: the servers have sent a standing that the rows don't show
    // yet.
    bool isAtRest = false;
    bool hasNewStanding = false;
    Norvex::BusHandlers groupHandlers;
    bool closeWithEndEventPopup = false;
};

// A competition's popup that needs no code of its own, such as the one with the rules. Also a base class.
class StandardizedPvpPopup : public PVPPopup<BasicPVPModel> {
public:
    // May be null.
    Norvex::IStandardizedEventLayer *StandardizedEventLayer() const {
        return Norvex::IStandardizedEventLayer::GetLayerFromModel(PvpModel());
    }
    static void Describe(TypeDescription<StandardizedPvpPopup> type);
};

// The base of competition popups with a portrait and a landscape layout. The components of both layouts get the
// competition's model.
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
