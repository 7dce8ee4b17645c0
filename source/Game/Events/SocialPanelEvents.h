#pragma once

#include "Game/Events/FlowEvent.h"

// Events about the sliding panel with the player's friends, and about the friends' pictures.
namespace Tarrowby {

class SocialPanelCanvasView;

struct HidingSocialPanelEvent : FlowEvent<HidingSocialPanelEvent> {};
struct CloseDropDownListSocialPanelEvent : FlowEvent<CloseDropDownListSocialPanelEvent> {
    // The instance id of the one object whose list stays open; 0 closes all.
    uint32_t dontCloseInstance = 0;
};
// Friends or players' pictures have been loaded, so whatever shows the best players must be refreshed.
struct KingOfTheIslandReadyEvent : FlowEvent<KingOfTheIslandReadyEvent> {};

enum class SocialPanelType : int32_t { Progress, Messages, Airship, Settings, BeeABuddy };

struct RequestSocialPanelOpenEvent : FlowEvent<RequestSocialPanelOpenEvent> {
    SocialPanelType PanelType = SocialPanelType::Progress;
};
struct OpenSocialPanelEvent : FlowEvent<OpenSocialPanelEvent> {};
// The panel shows another page.
struct SocialPanelSwapEvent : FlowEvent<SocialPanelSwapEvent> {
    SocialPanelCanvasView *socialPanelCanvasView = nullptr;
};
struct CloseSocialPanelEvent : FlowEvent<CloseSocialPanelEvent> {};
struct SocialPanelHiddenEvent : FlowEvent<SocialPanelHiddenEvent> {};

}
