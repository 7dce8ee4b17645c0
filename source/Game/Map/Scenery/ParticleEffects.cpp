/*
 * Holds two components for objects with a particle system. One takes the system's duration as a
 * countdown and destroys its object at the end. The other pairs the system with a shadow: on
 * creation it restarts both from one shared seed, and an update that finds `spawnShadow` set
 * replaces the shadow with a fresh copy.
 */
#include "Game/Map/Scenery/ParticleEffects.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

void ParticleSelfDestruct::OnCreated() {
    // Without a particle system `timeLeft` stays 0, and the object goes at its first update.
    if (const ParticleSystem *system = GetComponent<ParticleSystem>())
        timeLeft = system->Main().duration;
}

void ParticleSelfDestruct::OnUpdate() {
    timeLeft -= FrameTime::Delta();
    if (timeLeft <= 0)
        Destroy(Host());
}

void ParticleShadowSpawner::OnCreated() {
    ParticleSystem *own = GetComponent<ParticleSystem>();
    if (!own || !shadowPS)
        return;
    if (sharedMat)
        shadowPS->SetSharedMaterial(own->SharedMaterial());
    // Drawn once for both systems, since two different seeds would scatter the shadow's particles
    // differently.
    const int32_t seed = SharedRandom().NextInt(0, std::numeric_limits<int32_t>::max());
    for (ParticleSystem *system : {own, shadowPS.Get()}) {
        system->Stop();
        system->SetRandomSeed(seed);
    }
    // Starts them only after both have stopped and taken the seed, so that neither runs ahead.
    own->Play();
    shadowPS->Play();
}

void ParticleShadowSpawner::OnUpdate() {
    if (!std::exchange(spawnShadow, false))
        return;
    if (const ParticleSystem *own = GetComponent<ParticleSystem>())
        SpawnShadow(*own);
}

void ParticleShadowSpawner::SpawnShadow(const ParticleSystem &own) {
    // Goes at once, as a shadow made here is a child of this object and would otherwise be copied
    // along with it.
    if (shadowPS)
        DestroyImmediate(shadowPS->Host());
    shadowPS = Instantiate(&own, GetTransform());
    // The copy brings this component along, and must not spawn shadows of its own.
    DestroyImmediate(shadowPS->GetComponent<ParticleShadowSpawner>());
    shadowPS->Main().color = shadowPS->Main().otherColor = shadowColor;
    shadowPS->GetTransform()->SetLocalPosition(offsetPosition);
    shadowPS->SetSortingOrder(own.SortingOrder() - 1);
}

void ParticleSelfDestruct::Describe(TypeDescription<ParticleSelfDestruct> type) {
    type.Base<Component>().State<&ParticleSelfDestruct::timeLeft>("timeLeft");
}

void ParticleShadowSpawner::Describe(TypeDescription<ParticleShadowSpawner> type) {
    using Self = ParticleShadowSpawner;
    type.Base<Component>()
        .Fields<&Self::shadowColor, &Self::offsetPosition, &Self::spawnShadow, &Self::shadowPS, &Self::sharedMat>();
}

DESCRIBED_TYPE(ParticleSelfDestruct, "Tarrowby.ParticleSelfDestruct")
DESCRIBED_TYPE(ParticleShadowSpawner, "Tarrowby.ParticleShadowSpawner")

}
