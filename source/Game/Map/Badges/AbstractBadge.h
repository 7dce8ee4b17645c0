#pragma once

#include "Game/Map/Badges/IMapBadge.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace gs::state {
struct StateEventArgs;
}
namespace Norvex {
class IComponentHolder;
}

namespace Tarrowby {

// The base of all badges in the columns of the map. They shrink a little under a finger, and tell analytics when they
// are shown and tapped.
class AbstractBadge : public Norvex::AbstractComponentBinder,
                      public IPointerDownHandler,
                      public IPointerUpHandler,
                      public IPointerClickHandler,
                      public IWendalMapBadge,
                      public Norvex::IAppItemClickDispatchOverrider {
public:
    static constexpr std::string_view DEFAULT_ANALYTICS_SOURCE = "badge";

    // Called by a tap.
    virtual void Show() = 0;

    void Activate() override;
    void Deactivate() override;
    Hostside::Transform *Transform() const override { return GetTransform(); }
    void BindPlacement(const BadgePlacement &placement) override { hudArea = placement.HudLocation; }

    void OnPointerDown(PointerEvent &event) override;
    void OnPointerUp(PointerEvent &event) override;
    void OnPointerClick(PointerEvent &event) override;

    virtual void DispatchShowedTrackingEvent();
    // Reports a click on the badge to analytics. The map's canvas calls this instead of reporting the click itself.
    void DispatchCustomItemClickEvent() override;

    static void Describe(TypeDescription<AbstractBadge> type);

protected:
    void OnCreated() override;

    virtual bool IsInputBlocked() const;
    virtual std::string GetAnalyticsItemID() const { return Name(); }
    virtual Norvex::AnalyticsData GetAnalyticsData() const { return {}; }

    // The column of the badge.
    HudArea hudArea = HudArea::RIGHT;

private:
    bool _noScaleOnPress = false;
    Vector3 defaultScale;
};

class AbstractBadgeWithId : public AbstractBadge, public IBadgeWithId {
public:
    ~AbstractBadgeWithId() override;

    void SetId(const std::string &newId) override { id = newId; }

    static void Describe(TypeDescription<AbstractBadgeWithId> type);

protected:
    std::string id;
};

// The badge of one model, an event or an achievement. A tap begins the model's default flow of popups.
class AbstractModelBadge : public AbstractBadgeWithId {
public:
    ~AbstractModelBadge() override;

    // Null until the badge has started, and once the model is gone.
    virtual Norvex::IComponentHolder *Model() const = 0;
    void Show() override;

    static void Describe(TypeDescription<AbstractModelBadge> type);

protected:
    // Overrides have to look up the badge's model before they call this.
    void OnStart() override;
    // Called after the start, once the app is initialised.
    virtual void Initialize();
    virtual void UpdateProgressOnInitialize() { UpdateProgress(); }
    // Brings the badge up to date, for example after a change of world or of the player's state.
    virtual void UpdateProgress() {}
    virtual void OnUIFlowComplete();
    // Called by derived classes that need no further updates.
    void RemoveUpdateHandlers();

private:
    void OnArrival();
    void OnStateChange(const gs::state::StateEventArgs &args);
    Norvex::BusHandlers handlers;
};

}
