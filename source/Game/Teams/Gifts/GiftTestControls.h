#pragma once

#include "Game/Teams/Gifts/GiftActions.h"

#include "Engine/UI/Text/TextWidgets.h"
#include "Hostside/Canvas/Dropdown.h"

namespace Norvex {
struct GemModelsUpdatedEvent;
}

// Controls for testers. Put them on an object of their own: on the hub's object, the picker would choose the request
// for all widgets there.
namespace Tarrowby {

class IGemModel;

// Picks one of the requests that were fetched last.
class ProcessSearchedGiftRequests final : public Norvex::PopupWidget {
public:
    ClubsSdk::ClubGiftRequest Request;

    void CheckGiftRequest();
    void OnChangeSearchedGiftRequest();

    static void Describe(TypeDescription<ProcessSearchedGiftRequests> type);

protected:
    void OnCreated() override;

private:
    using Gifts = GetGiftRequestsAction::Gifts;

    const std::optional<Gifts> &LastSearch() const;
    // The requests in the state filterState.
    Gifts Listed() const;

    Ref<Dropdown> requests;
    Ref<Label> dropdownLabel;
    Ref<Button> refreshButton;
    std::string filterState;
};

// Tells the team of the player's level, or of one that is typed.
class ClubChangeUnlockedLevelAction final : public GetClubAction {
public:
    void SetManualUnlockedLevel();
    void SetUserUnlockedLevel();
    void ClubUserSet(const ClubUserWrapper &user) override;

    static void Describe(TypeDescription<ClubChangeUnlockedLevelAction> type);

protected:
    Request Run() override;

private:
    void ShowLevel();

    int32_t unlockedLevel = 0;
    bool manualUnlockedLevel = false;
};

// A row in the list of GemGetUserEventAction.
class IGemUserEventDebugItem {
public:
    virtual ~IGemUserEventDebugItem() = default;
    virtual void Bind(IGemModel *model) = 0;
    virtual void UpdateUI(IGemModel *model) = 0;
};

// Fetches how the player stands in the live events, and lists those that end, or have ended within a day.
class GemGetUserEventAction final : public Component {
public:
    void FetchEvents();

    static void Describe(TypeDescription<GemGetUserEventAction> type);

protected:
    void OnStart() override;

private:
    void OnModelsUpdated(Norvex::GemModelsUpdatedEvent &event);
    void UpdateView();
    void RebuildList();
    void UpdateFeatureLabel();

    Ref<Button> fetchButton;
    Ref<Label> featureReadyLabel;
    Ref<Label> fetchButtonLabel;
    Ref<Label> debugLabel;
    Ref<Transform> userEventsContainer;
    Ref<SceneObject> debugItemTemplate;

    bool loading = false;
};

}
