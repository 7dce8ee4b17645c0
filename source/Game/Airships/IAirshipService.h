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

    // Null until it has been loaded.
    Ref<Hostside::SceneObject> Template;

    static void Describe(TypeDescription<AirshipDefinitionBase> type);

private:
    std::string m_AirshipKey;
    WeakReference m_AirshipTemplateWeakReference;
    std::vector<WeakReference> m_AirshipTemplateWeakReferenceTiers;
};

class WendalAirshipDefinition final : public AirshipDefinitionBase {
public:
    // The index of the challenge whose prize the airship is, or -1.
    int32_t ChallengeIndex() const { return m_ChallengeIndex; }
    // The key of its description; may be empty.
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

    // Creates the airship's model, or that of the default airship for an unknown key. The model's AirshipBehaviour
    // knows its definition. The callback isn't called once the parent is gone.
    virtual void InstantiateAirship(const std::string &airshipKey, Instantiated callback,
                                    Hostside::Transform &parent) = 0;
    // Nothing happens for an unknown key. The player's state is not committed.
    virtual void AddAirshipToUser(const std::string &airshipKey) = 0;
    // Doesn't change the current airship, even if it is the removed one.
    virtual void RemoveAirshipFromUser(const std::string &airshipKey) = 0;
    virtual void UpgradeAirshipTier(const std::string &airshipKey) = 0;
    // True for the empty key, which stands for no airship.
    virtual bool DoesUserOwnAirship(const std::string &airshipKey) const = 0;
    virtual bool IsAirshipKeyValid(const std::string &airshipKey) const = 0;
    virtual std::vector<std::string> UserAirshipKeys() const = 0;
    virtual std::vector<std::string> AllAirshipKeys() const = 0;
    virtual const std::vector<Ref<WendalAirshipDefinition>> &AirshipDefinitions() const = 0;
    // The airship that the player has chosen; it is saved.
    virtual std::string UserAirshipKey() const = 0;
    virtual void SetUserAirshipKey(const std::string &key) = 0;
    // Makes this the current airship, and shows it on the map.
    virtual void SwapShip(const std::string &airshipKey) = 0;
    virtual int32_t GetTierForAirship(const std::string &airshipKey) const = 0;
    virtual int32_t MaxAirshipTier() const = 0;
    virtual bool AllAirshipAssetsAvailable() const = 0;
    virtual bool AirshipAssetsAvailable(const std::string &airshipKey) const = 0;

    // The airship that flies over the current island. Other worlds have none: then logs an error and returns null.
    virtual Tarrowby::IslandAirship *IslandAirship() const = 0;
};

}
