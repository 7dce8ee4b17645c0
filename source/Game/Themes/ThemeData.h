#pragma once

#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/SpriteAtlas.h"
#include "Hostside/Scene/SceneObject.h"

#include <map>

// What the containers of themes share. A container is plain data for one feature, and every field may be left out.
namespace Tarrowby {

// The first entry with this key. An empty key finds none.
template <typename Entry, typename KeyOf>
const Entry *FindThemeEntry(const std::vector<Entry> &entries, std::string_view key, KeyOf keyOf) {
    const auto found = std::ranges::find(entries, key, keyOf);
    return key.empty() || found == entries.end() ? nullptr : &*found;
}

template <typename Entry, typename Field>
Field FieldOfEntry(const Entry *entry, Field Entry::*field) {
    return entry ? entry->*field : Field();
}

// The base of containers whose sprites are found by the values of an enumeration.
template <typename Id>
class SpriteMapThemeData : public DataAsset {
public:
    using SpriteId = Id;
    struct SpriteMapping {
        Id SpriteId{};
        Ref<Hostside::Sprite> Sprite;
        static void Describe(TypeDescription<SpriteMapping> type) {
            type.template Field<&SpriteMapping::SpriteId>("SpriteId").template Field<&SpriteMapping::Sprite>("Sprite");
        }
    };

    Hostside::SpriteAtlas *SpriteAtlas() const { return spriteAtlas.Get(); }
    const std::map<Id, Ref<Sprite>> &Sprites() const { return spriteDictionary; }

    static void Describe(TypeDescription<SpriteMapThemeData> type) {
        type.template Base<DataAsset>()
            .template Field<&SpriteMapThemeData::spriteAtlas>("spriteAtlas")
            .template Field<&SpriteMapThemeData::sprites>("sprites");
    }

protected:
    void OnLoaded() override {
        spriteDictionary.clear();
        for (const SpriteMapping &mapping : sprites)
            spriteDictionary.emplace(mapping.SpriteId, mapping.Sprite);
    }

private:
    Ref<Hostside::SpriteAtlas> spriteAtlas;
    std::vector<SpriteMapping> sprites;
    std::map<Id, Ref<Sprite>> spriteDictionary;
};

}
