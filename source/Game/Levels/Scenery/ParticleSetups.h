#pragma once

#include "Hostside/Drawing/ParticleSystem.h"

// Components that adjust the particles of an effect once, when the effect is made.
namespace Tarrowby {

// Gives the particles of a breaking block another look, if the configuration asks for it.
class ParticleSetupByConfig final : public Component {
public:
    static void Describe(TypeDescription<ParticleSetupByConfig> type);

protected:
    void OnCreated() override;

private:
    Ref<ParticleSystem> particleSystem;
    ParticleValue startLifetime;
    ParticleValue startSize;
    // The particle counts of the bursts, in their order. Only a range changes its burst: a single number is ignored.
    std::vector<ParticleValue> emissionBurstCountConstants;
};

// Lets the particles fall equally far on the screen, whatever the scale of the level's interface.
class ScalePfxGravityByLevelView final : public Component {
public:
    static void Describe(TypeDescription<ScalePfxGravityByLevelView> type);

protected:
    void OnCreated() override;

private:
    Ref<ParticleSystem> particleSystem;
};

}
