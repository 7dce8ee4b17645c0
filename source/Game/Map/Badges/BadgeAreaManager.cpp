/*
 * Moves the upper and lower edges of both badge columns by configured offsets. OnCreated remembers
 * where the edges start, and each update counts from there and not from the current edge, so
 * repeated calls don't add up. It has to run before the updates, which would otherwise count from
 * 0. The last choice for each edge is kept, so that changed offsets can be applied again.
 */
#include "Game/Map/Badges/BadgeAreaManager.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

static void SetTopEdge(RectTransform &hud, float offset) { hud.SetOffsetMax({hud.OffsetMax().x, offset}); }
static void SetBottomEdge(RectTransform &hud, float offset) { hud.SetOffsetMin({hud.OffsetMin().x, offset}); }

void BadgeAreaManager::OnCreated() {
    leftHudStartingMaxOffset = leftHud->OffsetMax().y;
    rightHudStartingMaxOffset = rightHud->OffsetMax().y;
    leftHudStartingMinOffset = leftHud->OffsetMin().y;
    rightHudStartingMinOffset = rightHud->OffsetMin().y;
    isCreated = true;
    Norvex::EventService &events = *Norvex::Services::Event();
    events.AddEventHandler<StartRainbowRunTrackerFlow>(this, &BadgeAreaManager::OnRainbowRunTrackerFlowStart);
    events.AddEventHandler<RainbowRunTrackerFlowComplete>(this, &BadgeAreaManager::OnRainbowRunTrackerFlowComplete);
}

void BadgeAreaManager::OnRainbowRunTrackerFlowComplete() {
    // Without a tracker, or with a collapsed one, the columns get their full height back.
    UpdateBadgeAreaMin(rainbowRunTracker && !rainbowRunTracker->IsCollapsed());
}

void BadgeAreaManager::OnFieldsChanged() {
    // Fields may change before OnCreated has stored the starting edges.
    if (!isCreated)
        return;
    UpdateBadgeAreaMax(isShrunkForProgressHud);
    UpdateBadgeAreaMin(isShrunkForRainbowRunTracker);
}

void BadgeAreaManager::UpdateBadgeAreaMax(bool shrinkForProgressHud) {
    isShrunkForProgressHud = shrinkForProgressHud;
    const float offset = shrinkForProgressHud ? progressHudOffset : 0;
    // The upper edge goes down: a start of -20 and an offset of 100 give -120.
    SetTopEdge(*leftHud, leftHudStartingMaxOffset - offset);
    SetTopEdge(*rightHud, rightHudStartingMaxOffset - offset);
}

void BadgeAreaManager::UpdateBadgeAreaMin(bool shrinkForRainbowRunTracker) {
    isShrunkForRainbowRunTracker = shrinkForRainbowRunTracker;
    const float offset = shrinkForRainbowRunTracker ? rainbowRunTrackerOffset : 0;
    // The lower edge goes up, so the offset is added here: 30 and 80 give 110.
    SetBottomEdge(*leftHud, leftHudStartingMinOffset + offset);
    SetBottomEdge(*rightHud, rightHudStartingMinOffset + offset);
}

void BadgeAreaManager::Describe(TypeDescription<BadgeAreaManager> type) {
    type.Base<Component>()
        .Fields<&BadgeAreaManager::leftHud, &BadgeAreaManager::rightHud, &BadgeAreaManager::progressHudOffset,
                &BadgeAreaManager::rainbowRunTrackerOffset, &BadgeAreaManager::rainbowRunTracker>();
}
DESCRIBED_TYPE(BadgeAreaManager, "Tarrowby.BadgeAreaManager")

}
