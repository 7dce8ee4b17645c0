/*
 * Declares the service through which the game reaches airships, and the installer that provides it
 * with a factory. The service keeps no airship data itself: definitions live in the factory, and
 * ownership and choice live with the user.
 */
#pragma once

#include "Game/Airships/AirshipFactory.h"
#include "Game/Player/User.h"

#include "Engine/Services/Launch/AssetInstaller.h"

namespace Tarrowby {

class AirshipService final : public IAirshipService {
public:
    AirshipService();

    void InstantiateAirship(const std::string &airshipKey, Instantiated callback, Transform &parent) override;
    void AddAirshipToUser(const std::string &airshipKey) override;
    void RemoveAirshipFromUser(const std::string &airshipKey) override;
    // All airships are of one tier.
    void UpgradeAirshipTier(const std::string &) override {}
    int32_t GetTierForAirship(const std::string &) const override { return 0; }
    int32_t MaxAirshipTier() const override { return 0; }
    bool DoesUserOwnAirship(const std::string &airshipKey) const override;
    bool IsAirshipKeyValid(const std::string &airshipKey) const override;
    // Comes straight from the player's record and isn't compared with the factory's list.
    std::vector<std::string> UserAirshipKeys() const override { return UnlockedOnes().IDs(); }
    std::vector<std::string> AllAirshipKeys() const override;
    const std::vector<Ref<WendalAirshipDefinition>> &AirshipDefinitions() const override;
    std::string UserAirshipKey() const override { return user->CurrentAirship(); }
    // Stores the choice without checking the key or the ownership, and leaves the airship on the
    // map alone. SwapShip is the call for the map.
    void SetUserAirshipKey(const std::string &key) override { user->SetCurrentAirship(key); }
    void SwapShip(const std::string &airshipKey) override;
    // Answers yes for any airship without looking at its assets.
    bool AllAirshipAssetsAvailable() const override { return true; }
    bool AirshipAssetsAvailable(const std::string &) const override { return true; }
    Tarrowby::IslandAirship *IslandAirship() const override;

    static void Describe(TypeDescription<AirshipService> type);

private:
    // The component is used without a null check, so the user must have one.
    UnlockedAirships &UnlockedOnes() const { return *user->GetComponent<UnlockedAirships>(); }
    bool CheckKey(const std::string &airshipKey) const;

    // Null if another kind of factory is installed.
    Ref<WendalAirshipFactory> AirshipFactory;
    const Norvex::ServiceRef<User> user{};
};

class AirshipServiceInstaller final : public Norvex::AbstractServiceInstaller<IAirshipService, AirshipService> {
public:
    void InstallBindings() override;
    static void Describe(TypeDescription<AirshipServiceInstaller> type);

private:
    // InstallBindings initializes this factory and binds it to the interface that AirshipService
    // asks for.
    Ref<WendalAirshipFactory> airshipFactory;
};

}
