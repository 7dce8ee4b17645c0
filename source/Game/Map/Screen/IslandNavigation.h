#pragma once

#include "Engine/Services/BusHandlers.h"
#include "Engine/UI/Binding/ComponentBinder.h"
#include "Hostside/Canvas/PointerEvent.h"

namespace Hostside {
class Graphic;
class Label;
}

namespace Norvex {
class CanvasView;
}

// The island's name on the map's screen, and the arrows beside it.
namespace Tarrowby {

class IslandPagination;

// The base class of the map's arrows. After a tap, it ignores all others until the map is ready again.
class IslandButtonPagination : public Norvex::AbstractBindableComponent, public IPointerClickHandler {
public:
    void Bind() override {}
    void Unbind() override {}
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<IslandButtonPagination> type);

protected:
    void OnCreated() override;
    virtual void OnClick() = 0;

private:
    void OnMapReady() { interacted = false; }

    bool interacted = false;
};

// Like the forward arrow, it is hidden if the map has no further page in its direction.
class BackIslandButton final : public IslandButtonPagination {
public:
    void Bind() override;

    static void Describe(TypeDescription<BackIslandButton> type);

private:
    void OnClick() override;

    Ref<IslandPagination> islandPagination;
};

class ForwardIslandButton final : public IslandButtonPagination {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<ForwardIslandButton> type);

private:
    void OnClick() override;
    void ShowIfThereIsMore();

    Ref<IslandPagination> islandPagination;
    Norvex::BusHandlers handlers;
};

// Shows the island's name, and to developers also its number.
class IslandNameBinder final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override {}

    static void Describe(TypeDescription<IslandNameBinder> type);

private:
    Ref<Label> islandName;
};

// Shows the one of its three views that fits the current world. The banner behind the name is hidden once the player
// has a pet.
class IslandNameBanner final : public Norvex::AbstractBindableComponent {
public:
    void Bind() override;
    void Unbind() override;

    static void Describe(TypeDescription<IslandNameBanner> type);

private:
    void ShowOnly(const Norvex::CanvasView *shown) const;
    void HideBanner();

    Ref<Norvex::CanvasView> defaultView;
    Ref<Norvex::CanvasView> rainbowRunView;
    Ref<Norvex::CanvasView> rainbowRunTrackerView;
    Ref<Graphic> _islandBanner;
    Ref<Graphic> _cloud;
    Norvex::BusHandlers handlers;
};

}
