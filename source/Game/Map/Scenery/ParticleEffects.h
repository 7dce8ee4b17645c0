#pragma once

#include "Hostside/Drawing/ParticleSystem.h"

// Components that designers put on the object of a particle system.
namespace Tarrowby {

// Destroys its object when the system's duration has passed.
class ParticleSelfDestruct final : public Component {
public:
    static void Describe(TypeDescription<ParticleSelfDestruct> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;

    float timeLeft = 0;
};

// Gives the system a darker copy just below it, which emits the same particles.
class ParticleShadowSpawner final : public Component {
public:
    static void Describe(TypeDescription<ParticleShadowSpawner> type);

protected:
    void OnCreated() override;

private:
    void OnUpdate() override;
    void SpawnShadow(const ParticleSystem &own);

    Color shadowColor{20 / 255.0f, 19 / 255.0f, 20 / 255.0f, 24 / 255.0f};
    Vector3 offsetPosition{0, -0.15f, 0};
    // Set to get a new shadow in place of the old one. Cleared when the new one is made.
    bool spawnShadow = false;
    Ref<ParticleSystem> shadowPS;
    bool sharedMat = true;
};

}
