/*
 * Looks up an effect's speed in the root that implements IEffectConfigProvider, using the enum's
 * number as the index into the list of speeds.
 */
#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

float EffectorSpeedFloatGetter::GetSpeed(EffectorSpeedType type) const {
    const ServiceRef<ConfigService> service = Services::Config();
    const auto provider = service ? service->Get<IEffectConfigProvider>() : nullptr;
    const std::shared_ptr<const EffectConfig> config = provider ? provider->GetEffectConfig() : nullptr;
    // With three speeds, BOMB_BREAKER (2) gets the last one, while X_BREAKER (3) is out of range
    // and gives 1. A negative number becomes huge as size_t and fails the same test.
    return config && size_t(type) < config->effectorSpeeds.size() ? config->effectorSpeeds[size_t(type)] : 1;
}

// Takes text and enumerator from one word, so they can't differ.
#define SPEED(name) {#name, EffectorSpeedFloatGetter::EffectorSpeedType::name}
DESCRIBED_ENUM(EffectorSpeedFloatGetter::EffectorSpeedType, "Norvex.EffectorSpeedFloatGetter.EffectorSpeedType",
               SPEED(NONE), SPEED(LINE_BREAKER), SPEED(BOMB_BREAKER), SPEED(X_BREAKER), SPEED(RAINBOW_BREAKER),
               SPEED(CROSS_BREAKER), SPEED(EIGHT_BREAKER), SPEED(BIG_CROSS_BREAKER), SPEED(X_BOMB_BREAKER),
               SPEED(BIG_BOMB_BREAKER), SPEED(SEEKER_BREAKER))
#undef SPEED

void EffectorSpeedFloatGetter::Describe(TypeDescription<EffectorSpeedFloatGetter> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(EffectorSpeedFloatGetter, "Norvex.EffectorSpeedFloatGetter")

}
