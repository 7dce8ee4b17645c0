/*
 * Stands in for a video with a one-second timer, then reports the reward before ending in success.
 */
#include "Game/Adverts/MockVideoAdService.h"

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

void MockVideoAdService::PlayVideo() {
    Norvex::Services::Async()->AfterDelay(1, Delegate(this, &MockVideoAdService::EndVideo));
}

void MockVideoAdService::EndVideo() {
    OnRewarded();
    Finalize(true);
}

}
