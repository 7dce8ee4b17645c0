#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Errors.h"
#include "Hostside/Drawing/Sprite.h"

#include <map>
#include <vector>

// Pictures by a key, as designers list them. Of several entries with one key the first counts.
namespace Tarrowby {

template <typename T>
class AssetDictionary : public DataAsset {
public:
    using Map = std::map<std::string, T, std::less<>>;

    int32_t Count() const { return int32_t(entries.size()); }
    bool ContainsKey(std::string_view key) const { return entries.contains(key); }
    // Null for an unknown key.
    const T *TryGetValue(std::string_view key) const {
        const auto found = entries.find(key);
        return found == entries.end() ? nullptr : &found->second;
    }
    // An unknown key gives the value of the default key, or else throws a MissingKeyError.
    const T &operator[](std::string_view key) const {
        const T *value = TryGetValue(ContainsKey(key) ? key : DefaultKey());
        if (!value)
            throw MissingKeyError(Name() + " has no entry \"" + std::string(key) + "\"");
        return *value;
    }
    // Doesn't change the asset's file.
    void Set(const std::string &key, T value) { entries[key] = std::move(value); }

    std::vector<std::string> Keys() const { return Column<std::string, 0>(); }
    std::vector<T> Values() const { return Column<T, 1>(); }
    typename Map::const_iterator begin() const { return entries.begin(); }
    typename Map::const_iterator end() const { return entries.end(); }

protected:
    virtual std::string_view DefaultKey() const { return {}; }

    Map entries;

private:
    template <typename Cell, size_t index>
    std::vector<Cell> Column() const {
        std::vector<Cell> cells;
        for (const auto &entry : entries)
            cells.push_back(std::get<index>(entry));
        return cells;
    }
};

struct BoosterSpritePair {
    Ref<Hostside::Sprite> CommonSprite;
    // Used in levels whose breakers can be tapped. May be null.
    Ref<Hostside::Sprite> NewSprite;

    // Chooses the sprite for the level that the player has come to.
    Hostside::Sprite *Sprite() const;
};

class BoosterSpriteDictionary final : public AssetDictionary<BoosterSpritePair> {
public:
    struct BoosterSprite {
        std::string BoosterName;
        Ref<Hostside::Sprite> Sprite;
        Ref<Hostside::Sprite> NewSprite;
        static void Describe(TypeDescription<BoosterSprite> type);
    };

    static void Describe(TypeDescription<BoosterSpriteDictionary> type);

protected:
    void OnLoaded() override;

private:
    std::vector<BoosterSprite> boosterSprites;
};

struct DailySpecialTaskSprite {
    std::string ScoreType;
    // The picture for a task with a goal of 1, and the one for higher goals.
    Ref<Sprite> sprite;
    Ref<Sprite> multiSprite;
    static void Describe(TypeDescription<DailySpecialTaskSprite> type);
};

class DailySpecialTaskSpriteDictionary final : public AssetDictionary<DailySpecialTaskSprite> {
public:
    static void Describe(TypeDescription<DailySpecialTaskSpriteDictionary> type);

protected:
    void OnLoaded() override;
    std::string_view DefaultKey() const override { return "default"; }

private:
    std::vector<DailySpecialTaskSprite> taskSprites;
};

// The clouds behind the board, by the kind that an island's layout names.
class GameViewCloudSpriteDictionary final : public AssetDictionary<Ref<Sprite>> {
public:
    struct GameViewCloudSprite {
        std::string cloudType;
        Ref<Sprite> sprite;
        static void Describe(TypeDescription<GameViewCloudSprite> type);
    };

    static void Describe(TypeDescription<GameViewCloudSpriteDictionary> type);

protected:
    void OnLoaded() override;
    std::string_view DefaultKey() const override { return "01"; }

private:
    std::vector<GameViewCloudSprite> cloudSprites;
};

}
