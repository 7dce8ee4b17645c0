#pragma once

#include "Game/Events/AccountEvents.h"

#include "AuthSdk/AuthService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// Has a control refresh itself whenever the player, or what is linked to his account, may have changed.
template <typename Control>
void FollowAccount(Control &control, void (Control::*refresh)()) {
    Norvex::Services::Event()->AddEventHandler<PlayerIdChanged>(&control, refresh);
    const auto auth = Kelvane::AuthSdk::AuthService::Service();
    const auto onChange = [&control, refresh](const Kelvane::AuthSdk::PlayerInfoPtr &) { (control.*refresh)(); };
    for (auto *change : {&auth->OnAuthenticated, &auth->OnLinked, &auth->OnUnlinked})
        change->Add({&control, onChange});
}

}
