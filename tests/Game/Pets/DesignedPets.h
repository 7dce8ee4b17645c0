#pragma once

#include "Game/Pets/PetAvatarManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Pets/PetModules.h"

#include "Foundation/Files.h"
#include "Foundation/Json.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

// Replaces the game's manager of pets by one that a test describes. All pets in the description are available.
//
//     const DesignedPets pets(data, "{avatars: ['#ada'], '#ada': {type: 'PetDefinition', storageId: 'ada'}}");
class DesignedPets {
public:
    DesignedPets(const std::filesystem::path &data, std::string_view definition) : content(data / "pets") {
        const Dictionary file = Json::Parse(Json::ToStrict(definition)).AsDictionary();
        file.Set("type", "PetAvatarManagerDefinition");
        WriteFile(data / "pets" / "Designed.json", Json::Stringify(file));
        for (const auto &[key, value] : file) {
            if (value.IsDictionary() && value.AsDictionary().Has("storageId"))
                Config().Available[Convert<std::string>(value.AsDictionary()["storageId"])] = true;
        }
        manager = std::make_shared<PetAvatarManager>(*content.Load<PetAvatarManagerDefinition>("Designed"));
        Norvex::Services::Container().BindInstance<IPetAvatarManager>(manager);
    }

    PetDefinition &operator[](std::string_view name) const { return *Load<PetDefinition>(name); }
    // Loads any asset that the test describes, not only a pet.
    template <typename T>
    Ref<T> Load(std::string_view name) const {
        return content.Load<T>("Designed#" + std::string(name));
    }
    PetAvatarManager *operator->() const { return manager.get(); }
    PetUnlockModule &Unlocks() const { return *manager->GetModule<PetUnlockModule>(); }
    SelectionModule &Selection() const { return *manager->GetModule<SelectionModule>(); }
    // The names of the player's pets.
    std::string Unlocked() const {
        std::string names;
        for (const Ref<AvatarDefinition> &pet : manager->AvatarDefinitions())
            names += Unlocks().HasAvatar(pet.Get()) ? pet->Name() : "";
        return names;
    }
    static PetsConfig &Config() { return *Norvex::Services::Config()->Get<PetsConfig>(); }

private:
    mutable ContentLoader content;
    std::shared_ptr<PetAvatarManager> manager;
};

}
