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
namespace gs::popup {
class Popup;
struct ButtonClickArgs;
}
namespace Norvex {
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

struct WaitForInput;
struct WorldTypeChanged;

// Shows the older campaigns: a popup in the middle of the screen, or a badge on the map, which is there while the map
// waits for the player. Where the client has the newer kind, it does nothing.
class CRMManager final : public Target {
public:
    static constexpr std::string_view MAP_BADGE = "map_badge";
    static constexpr std::string_view MAP_READY = "map_ready";

    explicit CRMManager(gs::Client &client);
    ~CRMManager() override;

    // False where the client has no older campaigns. Else it calls back when the player has answered the popup, or at
    // once where there is none.
    bool CheckTrigger(const std::string &trigger, Action onCheckComplete);

private:
    using Event = std::shared_ptr<gs::crm::CustomerRelationshipEvent>;

    void ShowNext();
    void OnButtonClick(const gs::popup::ButtonClickArgs &args);
    void Follow(const std::string &buttonId);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &purchase);
    // Completed, where the player has done what it asks for.
    void EndCurrent(bool isCompleted);

    bool IsBadge() const;
    void Place();
    void ShowPopup();
    void HidePopup();
    void OnWaitForInput(WaitForInput &input);
    void OnWorldTypeChanged(WorldTypeChanged &world);
    void FollowScreen();

    gs::Client &client;
    // What is on the screen at the moment, and what has asked for it.
    Event event;
    gs::popup::Popup *popup = nullptr;
    Action onComplete;
    Vector2Int placedFor;
    bool isShown = false;
    bool isMapWaiting = false;
    bool isOnMainline = true;
};

}
