#pragma once

#include "Foundation/Geometry.h"
#include "Foundation/Signal.h"

#include <memory>
#include <string>

namespace gs {
class Client;
}
namespace gs::crm {
class CustomerRelationshipEvent;
}
namespace gs::dlc {
struct DLCEventArgs;
}
namespace gs::popup {
class Popup;
}
namespace Norvex {
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

struct WaitForInput;
struct WorldTypeChanged;

// Shows the older campaigns: a popup in the middle of the screen, or a badge that is visible while the map waits for
// input. Does nothing if gs::Client is set up for the newer campaigns.
class CRMManager final : public Target {
public:
    static constexpr std::string_view MAP_BADGE = "map_badge";
    static constexpr std::string_view MAP_READY = "map_ready";

    explicit CRMManager(gs::Client &client);
    ~CRMManager() override;

    // Shows the trigger's campaign. Calls back when the player has answered its popup, or at once if there is none.
    // Returns false, without calling back, if the client has the newer campaigns.
    bool CheckTrigger(const std::string &trigger, Action onCheckComplete);

private:
    // The campaign that a trigger has brought.
    struct Campaign;
    using CampaignPtr = std::unique_ptr<Campaign>;

    void OnPicturesFetched(const gs::dlc::DLCEventArgs &package);
    void ShowNext(CampaignPtr campaign);
    void OnButtonClick(Campaign &campaign, const std::string &buttonId);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &purchase);
    // isCompleted means that the player has done what the campaign asks for.
    void End(CampaignPtr &place, bool isCompleted);

    void Show(Campaign &campaign);
    void Hide(Campaign &campaign);
    void Remove(Campaign &campaign);
    void Place(Campaign &campaign) const;
    void OnWaitForInput(WaitForInput &input);
    void LookForBadge();
    void OnWorldTypeChanged(WorldTypeChanged &world);
    void ShowOrHideBadge();
    void FollowScreen();
    void OnSecond();

    gs::Client &client;
    CampaignPtr popup;
    CampaignPtr badge;
    // Whether the campaigns' pictures have been fetched for the first time.
    bool areFetched = false;
    bool isMapWaiting = false;
    bool isOnMainline = true;
};

}
