#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Signal.h"

namespace Hostside {
class SceneObject;
class Transform;
}

namespace Tarrowby {

class IslandAirship;

// One of the airships that a player can fly.
class AirshipDefinitionBase : public DataAsset {
public:
    // Also the key of its name in the texts.
    const std::string &AirshipKey() const { return m_AirshipKey; }
    const WeakReference &AirshipTemplateWeakReference() const { return m_AirshipTemplateWeakReference; }
    const std::vector<WeakReference> &AirshipTemplateWeakReferenceTiers() const {
        return m_AirshipTemplateWeakReferenceTiers;
    }

    // Once it has been loaded.
    Ref<Hostside::SceneObject> Template;

    static void Describe(TypeDescription<AirshipDefinitionBase> type);

private:
    std::string m_AirshipKey;
    WeakReference m_AirshipTemplateWeakReference;
    std::vector<WeakReference> m_AirshipTemplateWeakReferenceTiers;
};

class WendalAirshipDefinition final : public AirshipDefinitionBase {
public:
    // The challenge whose prize it is, or -1.
    int32_t ChallengeIndex() const { return m_ChallengeIndex; }
    // Of its description; may be empty.
    const std::string &FlavorTextKey() const { return m_FlavorTextKey; }

    static void Describe(TypeDescription<WendalAirshipDefinition> type);

private:
    int32_t m_ChallengeIndex = -1;
    std::string m_FlavorTextKey;
};

// The airships that there are, those that the player owns, and the one that flies over the map.
class IAirshipService {
public:
    using Instantiated = Delegate<void(const std::string &key, Hostside::SceneObject &instance)>;

    virtual ~IAirshipService() = default;

    // An unknown key gets the default airship. The model's AirshipBehaviour knows its definition. There is no call once
    // the parent is gone.
    virtual void InstantiateAirship(const std::string &airshipKey, Instantiated callback,
                                    Hostside::Transform &parent) = 0;
    // Nothing happens for an unknown key. The player's state is not committed.
    virtual void AddAirshipToUser(const std::string &airshipKey) = 0;
    // It may still be the current one.
    virtual void RemoveAirshipFromUser(const std::string &airshipKey) = 0;
    virtual void UpgradeAirshipTier(const std::string &airshipKey) = 0;
    // Everybody owns none, the empty key.
    virtual bool DoesUserOwnAirship(const std::string &airshipKey) const = 0;
    virtual bool IsAirshipKeyValid(const std::string &airshipKey) const = 0;
    virtual std::vector<std::string> UserAirshipKeys() const = 0;
    virtual std::vector<std::string> AllAirshipKeys() const = 0;
    virtual const std::vector<Ref<WendalAirshipDefinition>> &AirshipDefinitions() const = 0;
    // The one that the player has chosen; it is saved.
    virtual std::string UserAirshipKey() const = 0;
    virtual void SetUserAirshipKey(const std::string &key) = 0;
    // On the map, which then makes it the current one.
    virtual void SwapShip(const std::string &airshipKey) = 0;
    virtual int32_t GetTierForAirship(const std::string &airshipKey) const = 0;
    virtual int32_t MaxAirshipTier() const = 0;
    virtual bool AllAirshipAssetsAvailable() const = 0;
    virtual bool AirshipAssetsAvailable(const std::string &airshipKey) const = 0;

    // The one that flies over the present island. In other worlds there is none, which is logged as an error.
    virtual Tarrowby::IslandAirship *IslandAirship() const = 0;
};

}
