/*
 * Finds the picture of a block or modifier and passes it to a callback, or straight to an image or
 * button. A block shows its icon override, the sprite of its view, or a snapshot of a view that is
 * created on a board of one cell for this purpose. Snapshots are kept for the whole process under
 * a key made from the block's data, so the same block is not photographed again. The callback may
 * run at once, in a later frame, or not at all if there is no picture. Functions that return a
 * sprite therefore force the synchronous way.
 */
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Layout.h"
#include "Hostside/Canvas/Selectable.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "MatchGame/Presentation/Views/BlockViews.h"
#include "MatchGame/Simulator/BoardServices.h"

// The pictures of elements, as palettes and lists show them.
namespace LevelEditor::BoardEditingUtil {

using namespace MatchGame;

namespace {

// Keeps both objects together because the sprite is created from the texture. Members are
// destroyed in reverse order, so the sprite goes before its texture and the order of the two must
// stay.
struct Picture {
    Owned<Texture2D> texture;
    Owned<Sprite> sprite;
};
// Owns the snapshots. Callbacks get bare pointers to these sprites, so an entry must not be
// removed or replaced while an image may still show it.
constinit ProcessWide<std::map<std::string, Picture>> pictures;

template <typename Layer>
void AddTo(std::string &key, const Layer &layer, const NamedAsset *definition) {
    // Variant 0 with display flag 1, 2 hit points and a field 5 of value 3 adds "/id:0:1:2,5=3",
    // where id is the definition's identifier. Without a definition that part is empty.
    key += "/" + (definition ? definition->Identifier() : "") + ":" + std::to_string(layer.variantIndex) + ":" +
           std::to_string(layer.displayFlag) + ":" + std::to_string(layer.hp);
    for (const BlockDataField &field : layer.dataFields)
        key += "," + std::to_string(int32_t(field.key)) + "=" + std::to_string(field.value);
}
// Two blocks with the same key share one picture, so data that changes the look of a block has to
// be part of it. The width is cut to a whole number.
std::string KeyOf(const BlockData &data, const Vector2 &size) {
    std::string key = data.blockDefinition->Identifier() + "@" + std::to_string(int(size.x));
    for (const BlockVariantData &variant : data.variants)
        AddTo(key, variant, variant.variantDefinition.Get());
    for (const ModifierData &modifier : data.modifiers)
        AddTo(key, modifier, modifier.modifierDefinition.Get());
    return key;
}

// A board of one cell, for blocks that are only created to take their picture.
std::unique_ptr<BoardModel> CreateSmallBoard(BoardDefinition &definition) {
    definition.Prepare(*BoardServices::Current().Configuration());
    return std::make_unique<BoardModel>(StoredBoard::Empty({1, 1, 1}), definition, nullptr,
                                        std::make_shared<const DefinitionSet>(), 0);
}

// Without a view or sprite the callback is not called, so the receiver keeps what it showed
// before.
void CallWithOwnSprite(const BlockView *view, const Vector2 &dimensions, const SpriteCallback &callback) {
    Sprite *const sprite = view ? view->Sprite() : nullptr;
    if (!sprite)
        return;
    const auto *const renderer = view->GetComponentInChildren<SpriteRenderer>(true);
    callback(sprite, dimensions, renderer ? renderer->Color() : Color::White);
}

// The colours of the view are already in the snapshot. White leaves them unchanged.
void CallWithPicture(const Picture &picture, const Vector2 &dimensions, const SpriteCallback &callback) {
    callback(picture.sprite.get(), dimensions, Color::White);
}

void TakePicture(const std::string &key, Owned<Texture2D> texture, const Vector2 &dimensions,
                 const SpriteCallback &callback) {
    Picture &picture = pictures.Get()[key];
    // Two delayed snapshots of the same block can be under way at once. The second to arrive finds
    // the sprite already there and its own texture is dropped, so sprites that were handed out
    // before stay valid.
    if (!picture.sprite) {
        picture.texture = std::move(texture);
        picture.sprite =
            Sprite::Create(picture.texture.get(), Rect(Vector2::Zero, Vector2(picture.texture->Size())), Vector2::Zero);
    }
    CallWithPicture(picture, dimensions, callback);
}

void CreateBlockSprite(PexlarConfigBoardInspector &config, const BlockData &data, float base,
                       const SpriteCallback &callback, bool forceSynchronous) {
    using Flags = ElementSettingFlags;
    BoardDefinition *const definition = config.FirstBoardDefinition();
    if (!definition)
        return;
    const std::unique_ptr<BoardModel> board = CreateSmallBoard(*definition);
    const BlockModel &block = data.blockDefinition->CreateModel(data, *board);
    if (block.variants.empty())
        return;
    const Variant &baseVariant = block.variants[0];
    const Vector2 cells(block.GridSize());
    // A block of 2 by 1 cells with a base of 32 gets 64 by 32.
    const Vector2 size = cells * base;
    const BlockDefInfo *const info = config.FindBlockDefInfo(data.blockDefinition.Get());
    // The override alone is not enough, the flag has to be set as well. The test comes before the
    // snapshot, so no view is created for such elements.
    if (info && info->iconOverride && info->IsSettingEnabled(Flags::UseIconOverrideForVariant))
        return callback(info->iconOverride.Get(), size, Color::White);
    // If the configuration knows the block, its flag alone decides. Only unknown blocks go by
    // their display type.
    const bool isRendered = info ? info->IsSettingEnabled(Flags::UseRenderTexture)
                                 : baseVariant.Definition()->displayType == DisplayType::Parallel;
    if (!isRendered) {
        const VariantData *const current = baseVariant.CurrentData();
        return CallWithOwnSprite(current ? current->view.Get() : nullptr, size, callback);
    }
    const std::string key = KeyOf(data, size);
    // A known picture is passed on at once, even for elements whose snapshots are delayed.
    if (const auto known = pictures.Get().find(key); known != pictures.Get().end())
        return CallWithPicture(known->second, size, callback);
    BlockSnapshotTaker *const camera = PexlarConfig::Instance()->blockSnapshotTaker.Get();
    // The camera is tested first, because a view created without it would not reach the function
    // below that destroys it.
    const Ref<BlockView> view = camera ? CreateBlockView(*definition, block) : nullptr;
    if (!view)
        return;
    if (config.boardInspectorUiSettings.flippedBoard)
        view->GetTransform()->SetLocalRotation(Quaternion::Euler(0, 180, 0));
    const Vector2 offset = info ? info->renderOffset : Vector2::Zero;
    // Captures by value, since a delayed snapshot calls this after the function has returned. The
    // view may be gone by then, so it is tested before it is destroyed.
    const auto take = [=](Owned<Texture2D> texture) {
        TakePicture(key, std::move(texture), size, callback);
        if (view)
            DestroyImmediate(view->Host());
    };
    // forceSynchronous overrules the flag for callers that need the picture before they go on.
    if (info && info->IsSettingEnabled(Flags::DelayRenderTexture) && !forceSynchronous)
        camera->GetSnapshotDelayed(*view->GetTransform(), size, cells, offset, take);
    else
        take(camera->GetSnapshot(*view->GetTransform(), size, cells, offset));
}

}

void CreateBoardElementSpriteAsync(const BlockData &data, const Vector2 &preferredDimensions,
                                   const SpriteCallback &callback, bool forceSynchronous) {
    PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    // A block definition takes precedence: modifiers in the same data then only affect the block's
    // own picture. Without a configuration the callback is not called.
    if (data.blockDefinition) {
        if (config)
            CreateBlockSprite(*config, data, preferredDimensions.x, callback, forceSynchronous);
        return;
    }
    const ModifierDefinition *const modifier =
        data.modifiers.empty() ? nullptr : data.modifiers.front().modifierDefinition.Get();
    const VariantDefinition *const variant = modifier ? modifier->Variant() : nullptr;
    if (!variant || variant->data.empty())
        return;
    // Finds the form of the modifier that has these hit points. The entries go from the weakest form to the full one.
    int32_t hp = data.modifiers.front().hp;
    auto entry = variant->data.begin();
    // With entries of 2 and 3 hit points, 4 is more than 2, so 2 are taken off and the remaining 2
    // select the second entry. A value of 2 stays at the first. More than the sum, such as 9,
    // stops at the last entry instead of running past the end.
    while (hp > entry->hp && entry + 1 != variant->data.end())
        hp -= (entry++)->hp;
    CallWithOwnSprite(entry->view.Get(), Vector2(variant->gridSize) * preferredDimensions.x, callback);
}

Sprite *CreateBoardElementSprite(const BlockData &data, Vector2 &preferredDimensions, Color &graphicColor) {
    Sprite *result = nullptr;
    graphicColor = Color::White;
    // The lambda writes to local variables and parameters by reference, which works only because
    // the last argument makes the call synchronous. If the callback is not called, the result
    // stays null and the dimensions stay as they were.
    CreateBoardElementSpriteAsync(
        data, preferredDimensions,
        [&](Sprite *sprite, const Vector2 &dimensions, const Color &color) {
            result = sprite;
            preferredDimensions = dimensions;
            graphicColor = color;
        },
        true);
    return result;
}

Sprite *CreatePrimaryBoardElementSprite(const BoardElementInfo &element, Vector2 &preferredDimensions,
                                        Color &graphicColor, int32_t variantIndex) {
    // Set before the early returns below, so the caller has a valid colour even without a sprite.
    graphicColor = Color::White;
    const VariantData *const entry = element.GetVariant(variantIndex);
    const int32_t hp = entry ? entry->hp : 1;
    BlockData data;
    // An element that is neither a modifier nor a block leaves the data empty, which leads to a
    // null result. Tile settings derive from BlockDefInfo and are handled as blocks.
    if (const auto *const modifier = dynamic_cast<const ModifierDefInfo *>(&element)) {
        if (!modifier->definition)
            return nullptr;
        data.modifiers.push_back(CreateBlockModifierData(*modifier->definition, 1, hp));
    } else if (const auto *const block = dynamic_cast<const BlockDefInfo *>(&element)) {
        if (!block->definition)
            return nullptr;
        const VariantDefinition *variant = block->definition->TryGetVariant(variantIndex);
        const auto variants = block->definition->VariantDefinitions();
        // An index without a variant falls back to the first variant. The hit points were looked
        // up with the original index, found no entry and are 1 in this case.
        if (!variant && !variants.empty())
            variant = variants.front().Get();
        data.blockDefinition = block->definition;
        if (variant)
            data.variants = CreateBlockVariantDataList(variant->index, variant->dataFields, 1, hp);
    }
    return CreateBoardElementSprite(data, preferredDimensions, graphicColor);
}

void SetBoardElementImageSprite(Image &image, const BlockData &data) {
    constexpr Vector2 usual(32, 32);
    auto *const layout = image.GetComponent<LayoutElement>();
    using Axis = RectTransform::Axis;
    // The wanted size is the minimum of the layout element, or 32 by 32 without one.
    const Vector2 size =
        layout ? Vector2(layout->Length(Axis::Horizontal).minimum, layout->Length(Axis::Vertical).minimum) : usual;
    // The picture may arrive in a later frame, when the image or its layout may be gone. Both are
    // therefore held as Ref and tested separately, and the size is copied.
    CreateBoardElementSpriteAsync(
        data, size,
        [size, layout = Ref(layout), image = Ref(&image)](Sprite *sprite, const Vector2 &, const Color &color) {
            if (layout) {
                for (const auto &[axis, length] : {std::pair(Axis::Horizontal, size.x), {Axis::Vertical, size.y}}) {
                    // Changes a copy and sets it back, so that the minimum and the other parts of
                    // the length are kept. With a minimum of 48 the preferred length becomes 48
                    // too.
                    LayoutLength changed = layout->Length(axis);
                    changed.preferred = length;
                    layout->SetLength(axis, changed);
                }
            }
            if (image) {
                image->SetSprite(sprite);
                image->SetColor(color);
            }
        });
}

void SetBoardElementButtonGraphic(Button &button, const BlockData &data) {
    auto *const image = button.GetComponentInChildren<Image>(true);
    if (!image)
        return;
    SetBoardElementImageSprite(*image, data);
    // The image becomes the target graphic right away, even if its sprite follows later. A button
    // without an image below it is left unchanged.
    button.SetTargetGraphic(image);
}

}
