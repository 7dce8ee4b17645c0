#pragma once

#include "Foundation/Asset.h"
#include "Hostside/Drawing/Material.h"

namespace Tarrowby {

// What a collection's colour key means: the colour of the ribbon of its popups, and the material of the title on it.
class ScriptableCollectionV2PopupThemeTable final : public DataAsset {
public:
    const Color &GetColor(std::string_view key) const;
    Material *GetLetterMaterial(std::string_view key) const;

    static void Describe(TypeDescription<ScriptableCollectionV2PopupThemeTable> type);

private:
    struct ColorTableItem {
        std::string key;
        Color color = Color::White;
        static void Describe(TypeDescription<ColorTableItem> type);
    };
    struct MaterialTableItem {
        std::string key;
        Ref<Material> material;
        static void Describe(TypeDescription<MaterialTableItem> type);
    };

    std::vector<ColorTableItem> colorTableItems;
    Color defaultColor = Color::White;
    std::vector<MaterialTableItem> letterMaterialTableItems;
    Ref<Material> defaultLetterMaterial;
};

// The characters that stand on the tile of a collection on the welcome screen.
class ScriptableCollectionV2WelcomeEventThemeTable final : public DataAsset {
public:
    const WeakReference &GetCharacterSprite(std::string_view key) const;

    static void Describe(TypeDescription<ScriptableCollectionV2WelcomeEventThemeTable> type);

private:
    struct SpriteTableItem {
        std::string key;
        WeakReference backgroundSprite;
        static void Describe(TypeDescription<SpriteTableItem> type);
    };

    std::vector<SpriteTableItem> characterSpriteTableItems;
    WeakReference defaultCharacterSprite;
};

}
