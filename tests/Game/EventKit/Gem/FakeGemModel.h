/*
 * Gives tests a model that needs no services: the getter and setter share one user event, which
 * starts out as an empty object and never as null unless a test sets it so.
 */
#pragma once

#include "Game/EventKit/Gem/IGemModel.h"

namespace Tarrowby {

// Only holds a user event; all other functions do nothing.
struct FakeGemModel : virtual IGemModel {
    const UserEvent &GemUserEvent() const override { return userEvent; }
    void SetGemUserEvent(UserEvent event) override { userEvent = std::move(event); }
    void Initialize(UserEvent) override {}
    bool ValidateAndStart(StartSucceeded, StartFailed) override { return false; }
    void Activate() override {}
    void Refresh() override {}
    void Dispose() override {}

    UserEvent userEvent = std::make_shared<Kelvane::GemSdk::GemUserEvent>();
};

}
