#pragma once

#include "Engine/UI/Input/InputService.h"

// The player's input on the island besides drags.
namespace Tarrowby {

// Reports every frame with exactly two fingers on the screen, or a turn of the wheel.
class IslandZoomHandler final : public Norvex::AbstractInputHandler {
public:
    bool IsValid() const override { return true; }
    bool CanHandle() override { return true; }
    void Update() override;

    static void Describe(TypeDescription<IslandZoomHandler> type);
};

// Reports when the last finger has left the screen.
class IslandReleaseHandler final : public Norvex::AbstractInputHandler {
public:
    bool IsValid() const override { return true; }
    bool CanHandle() override { return true; }
    void Update() override;

    static void Describe(TypeDescription<IslandReleaseHandler> type);

private:
    bool wasTouched = false;
};

class IslandZoomListener final : public Norvex::AbstractInputListener<IslandZoomHandler> {
public:
    static void Describe(TypeDescription<IslandZoomListener> type);
};

class IslandReleaseListener final : public Norvex::AbstractInputListener<IslandReleaseHandler> {
public:
    static void Describe(TypeDescription<IslandReleaseListener> type);
};

}
