#include "Engine/Services/Configuration/EffectorSpeedFloatGetter.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Configuration/MatchConfig.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Norvex {

float EffectorSpeedFloatGetter::GetSpeed(EffectorSpeedType type) const {
    // In the order of the enumeration, from LINE_BREAKER on.
    constexpr float EffectConfig::*speeds[] = {
        &EffectConfig::lineBreakerEffectorSpeed,     &EffectConfig::bombBreakerEffectorSpeed,
        &EffectConfig::xBreakerEffectorSpeed,        &EffectConfig::rainbowBreakerEffectorSpeed,
        &EffectConfig::crossBreakerEffectorSpeed,    &EffectConfig::eightBreakerEffectorSpeed,
        &EffectConfig::bigCrossBreakerEffectorSpeed, &EffectConfig::xBombBreakerEffectorSpeed,
        &EffectConfig::bigBombBreakerEffectorSpeed,  &EffectConfig::seekerBreakerEffectorSpeed,
    };
    const size_t index = size_t(type) - 1;
    const ServiceRef<ConfigService> service = Services::Config();
    if (index >= std::size(speeds) || !service)
        return 1;
    const auto provider = service->Get<IEffectConfigProvider>();
    const std::shared_ptr<const EffectConfig> config = provider ? provider->GetEffectConfig() : nullptr;
    return config ? (*config).*speeds[index] : 1;
}

#define SPEED(name)                                                                                                    \
    { #name, EffectorSpeedFloatGetter::EffectorSpeedType::name }
DESCRIBED_ENUM(EffectorSpeedFloatGetter::EffectorSpeedType, "Norvex.EffectorSpeedFloatGetter.EffectorSpeedType",
               SPEED(NONE), SPEED(LINE_BREAKER), SPEED(BOMB_BREAKER), SPEED(X_BREAKER), SPEED(RAINBOW_BREAKER),
               SPEED(CROSS_BREAKER), SPEED(EIGHT_BREAKER), SPEED(BIG_CROSS_BREAKER), SPEED(X_BOMB_BREAKER),
               SPEED(BIG_BOMB_BREAKER), SPEED(SEEKER_BREAKER))
#undef SPEED

void EffectorSpeedFloatGetter::Describe(TypeDescription<EffectorSpeedFloatGetter> type) { type.Base<DataId>(); }
DESCRIBED_TYPE(EffectorSpeedFloatGetter, "Norvex.EffectorSpeedFloatGetter")

}
