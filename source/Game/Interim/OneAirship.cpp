/*
 * Provides airships that differ in their key but share one model. The installer hands its model
 * reference to OneAirship, which reads and stores the player's chosen key on the User.
 * InstantiateAirship() loads the model, puts a copy under the given parent, labels it with the key
 * and only then calls back.
 */
#include "Game/Airships/IAirshipService.h"
#include "Game/Map/Island/IslandDefault.h"
#include "Game/Map/Objects/IslandAirship.h"
#include "Game/Map/Worlds/IIslandManager.h"
#include "Game/Player/User.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Launch/AssetInstaller.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Transform.h"

namespace Tarrowby {

namespace {

// Every key flies the same model.
class OneAirship final : public IAirshipService {
public:
    explicit OneAirship(WeakReference model) : model(std::move(model)) {}

    std::string UserAirshipKey() const override { return user->CurrentAirship(); }
    void SetUserAirshipKey(const std::string &key) override { user->SetCurrentAirship(key); }

    void InstantiateAirship(const std::string &key, Instantiated callback, Transform &parent) override {
        // The key and callback are copied because loading may finish after this method has
        // returned. The parent is held by reference and must still exist when the ship is made.
        const auto onLoaded = [key, callback, &parent](const Ref<AirshipBehaviour> &prototype) {
            if (!prototype)
                return;
            const auto definition = std::make_shared<WendalAirshipDefinition>();
            definition->AirshipKey = key;
            AirshipBehaviour *ship = Instantiate(prototype, &parent);
            // Set before the callback, so that its receiver can already read the key from the
            // ship.
            ship->AirshipDefinition = definition;
            callback(key, *ship->Host());
        };
        Norvex::Services::Asset()->Load<AirshipBehaviour>(model)->WithValue({&parent, onLoaded});
    }

    Transform *IslandAirship() const override {
        const Norvex::ServiceRef<IIslandManager> islands;
        // The cast gives null for a missing island or one of another type, and the result is then
        // null, as it is for an island without an airship.
        const auto *island = islands ? dynamic_cast<IslandDefault *>(islands->CurrentIsland()) : nullptr;
        return island && island->Airship() ? island->Airship()->GetTransform() : nullptr;
    }

private:
    const WeakReference model;
    const Norvex::ServiceRef<User> user{};
};

}

class OneAirshipInstaller final : public Norvex::AssetInstaller {
public:
    void InstallBindings() override { Services().BindInstance<IAirshipService>(std::make_shared<OneAirship>(model)); }

    static void Describe(TypeDescription<OneAirshipInstaller> type) {
        // The model is set through this described field, as no code here assigns it.
        type.Base<AssetInstaller>().Field<&OneAirshipInstaller::model>("model");
    }

private:
    WeakReference model;
};
DESCRIBED_TYPE(OneAirshipInstaller, "Tarrowby.OneAirshipInstaller")

}
