#include "Hostside/Drawing/Texture.h"

#include "Foundation/Describe.h"
#include "Foundation/ObjectNames.h"
#include "Foundation/ProcessState.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Drawing/Sprite.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Frames/SteppedTime.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Window/Screen.h"
#include "Hostside/Window/ScreenArea.h"

#include <algorithm>
#include <cmath>
#include <unordered_map>

namespace Hostside {

// The shorter side of the screen that layouts are made for.
static constexpr float usualScreenSide = 1080;
// How far a picture may be stretched before it is drawn again, and how much larger the new drawing is.
static constexpr float largestStretch = 1.15f;
static constexpr float sharperStep = 1.5f;
// Drawing more pixels than these would hold up the frame, so another thread does it. Until it is done, a smaller
// drawing is shown.
static constexpr size_t mostPixelsAtOnce = 100'000;
static constexpr int draftReduction = 4;

// Pictures that nobody has seen for this many frames make room for others.
static constexpr int patience = 1800;

static constinit ProcessWide<std::unordered_map<const Texture2D *, Ref<Texture2D>>> picturesInAtlas;

Texture::~Texture() = default;

void Texture::Describe(TypeDescription<Texture> type) { type.Base<Object>().Abstract(); }
DESCRIBED_TYPE(Texture, "Hostside.Texture")

// If content names a picture where a texture is wanted, the picture's texture is used.
static const ContentKind textures(typeid(Texture), [](const std::string &identifier) -> Object * {
    const Ref<Sprite> sprite = ContentLoader::Current().Load<Sprite>(identifier);
    return sprite ? sprite->Texture() : nullptr;
});

static const ObjectNames namesOfTextures([](const Object &object) {
    const auto *texture = dynamic_cast<const Texture2D *>(&object);
    return texture && ContentLoader::Current().HasAsset(texture->Name()) ? texture->Name() : std::string();
});

void Texture::SetFilter(FilterMode mode) {
    if (std::exchange(filter, mode) != mode)
        OnSamplingChanged();
}

void Texture::SetWrap(WrapMode mode) {
    if (std::exchange(wrap, mode) != mode)
        OnSamplingChanged();
}

static Vector2Int RequireTextureSize(int width, int height) {
    if (width < 1 || height < 1 || width > Picture::largestSide || height > Picture::largestSide)
        throw OutOfRangeError("A texture must be 1 to " + std::to_string(Picture::largestSide) +
                              " pixels wide and high");
    return {width, height};
}

static size_t PixelCount(const Vector2Int &size) { return size_t(size.x) * size_t(size.y); }

// --- Texture2D ---

// A fault within a file may show only now. Then the picture is transparent, instead of being tried again in each frame.
static std::vector<Color32> Draw(const Picture &picture, const Vector2Int &size, const std::string &name) {
    try {
        return picture.Draw(size);
    } catch (const FormatError &error) {
        Console::ContentError(name + ": " + error.Message());
        return std::vector<Color32>(PixelCount(size), Color32(0, 0, 0, 0));
    }
}

Texture2D::Texture2D(const Vector2Int &size) : Texture(size) {}

Texture2D::~Texture2D() = default;

Owned<Texture2D> Texture2D::Create(int width, int height, std::string name) {
    Owned<Texture2D> texture(new Texture2D(RequireTextureSize(width, height)));
    texture->SetName(std::move(name));
    return texture;
}

Owned<Texture2D> Texture2D::Decode(ByteView file, std::string name) {
    const std::shared_ptr<const Picture> picture = Picture::Decode(file);
    Owned<Texture2D> texture(new Texture2D(picture->Size()));
    texture->SetName(std::move(name));
    texture->picture = picture;
    return texture;
}

void Texture2D::LoadImage(ByteView file) {
    picture = Picture::Decode(file);
    size = picture->Size();
    pixels.clear();
    image = {};
    ownTexture = nullptr;
}

Owned<Texture2D> Texture2D::OfScreen() {
    Owned<Texture2D> texture = Create(Screen::Width(), Screen::Height());
    texture->ReadPixels(nullptr, {{0, 0}, Screen::Size()});
    return texture;
}

Color Texture2D::GetPixel(int x, int y) const {
    const int column = std::clamp(x, 0, size.x - 1);
    const int row = std::clamp(y, 0, size.y - 1);
    return Pixels()[size_t(row) * size_t(size.x) + size_t(column)];
}

void Texture2D::SetPixel(int x, int y, const Color &color) {
    if (x < 0 || y < 0 || x >= size.x || y >= size.y)
        return;
    Pixels();
    pixels[size_t(y) * size_t(size.x) + size_t(x)] = color;
}

const std::vector<Color32> &Texture2D::Pixels() const {
    if (pixels.empty() && picture) {
        pixels = Draw(*picture, size, Name());
        std::ranges::transform(pixels, pixels.begin(), Unpremultiply);
    }
    // A new texture is transparent until somebody writes into it.
    if (pixels.empty())
        pixels.resize(PixelCount(size));
    return pixels;
}

void Texture2D::SetPixels(std::vector<Color32> newPixels) {
    if (newPixels.size() != PixelCount(size))
        throw ArgumentError("The pixels do not fit the size of the texture");
    pixels = std::move(newPixels);
}

void Texture2D::Apply() {
    Pixels();
    picture = nullptr;
    image = {};
    ownTexture = nullptr;
}

void Texture2D::Resize(int width, int height) {
    size = RequireTextureSize(width, height);
    pixels.assign(PixelCount(size), {0, 0, 0, 0});
    Apply();
}

void Texture2D::ReadPixels(const RenderTexture *source, const RectInt &area, const Vector2Int &destination) {
    Graphics *graphics = Graphics::Current();
    if (!graphics)
        return;
    const RenderTarget &target = graphics->TargetOf(const_cast<RenderTexture *>(source));
    const RectInt inTarget(area.Position() + (source ? Vector2Int() : ScreenArea::Origin()), area.Size());
    const Vector2Int offset = destination - inTarget.Position();
    const Vector2Int min = Math::Max(Math::Max(inTarget.Min(), {0, 0}), -offset);
    const Vector2Int max = Math::Min(Math::Min(inTarget.Max(), target.Size()), size - offset);
    if (min.x >= max.x || min.y >= max.y)
        return;
    const RectInt copied = RectInt::MinMax(min, max);
    std::vector<Color32> read = graphics->Read(target, copied);
    std::ranges::transform(read, read.begin(), Unpremultiply);
    // If all pixels were read, they are taken over without copying them: a whole screen has many.
    if (copied.Size() == size) {
        pixels = std::move(read);
        return;
    }
    Pixels();
    for (int y = 0; y < copied.height; ++y) {
        const size_t row = size_t(min.y + offset.y + y) * size_t(size.x) + size_t(min.x + offset.x);
        const auto from = read.begin() + ptrdiff_t(y) * copied.width;
        std::copy(from, from + copied.width, pixels.begin() + ptrdiff_t(row));
    }
}

std::string Texture2D::EncodeToPng() const { return EncodePng(size, Pixels()); }

std::vector<Color32> Texture2D::Premultiplied() const {
    if (picture)
        return Draw(*picture, size, Name());
    std::vector<Color32> result(Pixels().size());
    std::ranges::transform(pixels, result.begin(), Premultiply);
    return result;
}

// Removes the pictures that haven't been seen for `patience` frames. If there are none, it removes those that were seen
// the longest ago, except any that may still be on the screen.
void Texture2D::LetUnseenLeaveAtlas() {
    auto &all = picturesInAtlas.Get();
    const auto unseen = [now = FrameTime::FrameCount()](const auto &entry) {
        return entry.second ? now - entry.second->lastSeen : 0;
    };
    int longest = 0;
    for (const auto &entry : all)
        longest = std::max(longest, unseen(entry));
    const int limit = longest > patience ? patience : std::max(longest / 2, 60);
    std::erase_if(all, [&](const auto &entry) {
        const Ref<Texture2D> &texture = entry.second;
        const bool leaves = !texture || unseen(entry) > limit;
        if (texture && leaves) {
            texture->image.Leave();
            // If another thread has finished a new drawing of the picture, drops it to free its memory.
            if (texture->picture)
                texture->picture->TakeDrawing();
        }
        return leaves;
    });
}

// The greatest length of a drawing's longer side, in pixels. Even a picture larger than the screen, such as a glow,
// needs no more. Four of the largest drawings fit on a page of the atlas, with their margins.
static int LargestDrawing() {
    return std::clamp(std::min(Screen::Width(), Screen::Height()), 512, Atlas::largestImage - 8);
}

// Takes at most one drawing a frame, since each takes time to put into the atlas.
static std::optional<Picture::Drawing> TakeDrawingInTurn(const Picture &picture) {
    static int lastFrame = -1;
    auto drawing = lastFrame != FrameTime::FrameCount() ? picture.TakeDrawing() : std::nullopt;
    if (drawing)
        lastFrame = FrameTime::FrameCount();
    return drawing;
}

const AtlasImage *Texture2D::InAtlas(float scale) {
    Atlas *atlas = Atlas::Current();
    const int longerSide = std::max(size.x, size.y);
    if (!atlas || filter == FilterMode::Point || wrap == WrapMode::Repeat || longerSide > Atlas::largestImage)
        return nullptr;

    lastSeen = FrameTime::FrameCount();
    // Ignores a scale this large. It only lasts for a moment, as while a sprite's canvas gets another camera, but the
    // large drawing made for it would be kept.
    if (scale * float(longerSide) > 4 * float(std::max(Screen::Width(), Screen::Height())))
        scale = 0;
    const auto put = [&](const Vector2Int &imageSize, std::span<const Color32> imagePixels) {
        image = atlas->Add(imageSize, imagePixels);
        auto &all = picturesInAtlas.Get();
        all[this] = this;
        // Makes room on the first pages if a picture is on a further one, so that the further page can be given back.
        const auto isBeyond = [](const auto &entry) {
            return entry.second && entry.second->image.Page() >= Atlas::enoughPages;
        };
        if (std::ranges::any_of(all, isBeyond))
            LetUnseenLeaveAtlas();
    };

    if (image && picture && picture->IsDrawing()) {
        if (const auto drawing = TakeDrawingInTurn(*picture))
            put(drawing->size, drawing->pixels);
        return &image;
    }
    const bool isMadeOfShapes = picture && picture->IsMadeOfShapes();
    if (image && (!isMadeOfShapes || scale <= imageScale * largestStretch))
        return &image;
    if (!isMadeOfShapes) {
        put(size, Premultiplied());
        return &image;
    }

    const int largestDrawing = LargestDrawing();
    const float largestScale = float(largestDrawing) / float(longerSide);
    if (image && imageScale >= largestScale)
        return &image;
    // The picture is first drawn at the scale that layouts are made for. As it grows, it is redrawn in steps, not in
    // each frame of an animation.
    float newScale = image ? imageScale : float(std::min(Screen::Width(), Screen::Height())) / usualScreenSide;
    while (scale > newScale * largestStretch)
        newScale *= sharperStep;
    imageScale = std::min(newScale, largestScale);
    Vector2Int drawnSize = Math::Min(Math::CeilToInt(Vector2(size) * imageScale), Vector2Int::One * largestDrawing);
    if (PixelCount(drawnSize) > mostPixelsAtOnce && !SteppedTime::IsOn()) {
        // Drops drawings of pictures that haven't been on the screen for a while. They are drawn again when they are
        // shown.
        std::erase_if(picturesInAtlas.Get(), [now = lastSeen](const auto &entry) {
            Texture2D *const other = entry.second.Get();
            const bool isUnwanted =
                other && other->picture && now - other->lastSeen > 300 && other->picture->TakeDrawing();
            if (isUnwanted)
                other->image.Leave();
            return isUnwanted;
        });
        picture->BeginDrawing(drawnSize);
        if (image)
            return &image;
        drawnSize = Math::CeilToInt(Vector2(drawnSize) / float(draftReduction));
    }
    put(drawnSize, Draw(*picture, drawnSize, Name()));
    return &image;
}

static bool IsAllBlack(const std::vector<Color32> &pixels) {
    return std::ranges::none_of(pixels, [](const Color32 &pixel) { return pixel.r | pixel.g | pixel.b; });
}

const GraphicsTexture *Texture2D::OnItsOwn() {
    if (ownTexture && !ownTexture->IsLost())
        return ownTexture.get();
    // A black texture needs no premultiplied copy of its pixels, since multiplying by alpha leaves black as it is. This
    // saves memory, as for a shade over the whole screen.
    if (!picture && IsAllBlack(Pixels()))
        ownTexture = std::make_unique<GraphicsTexture>(size, pixels, filter, wrap);
    else
        ownTexture = std::make_unique<GraphicsTexture>(size, Premultiplied(), filter, wrap);
    return ownTexture.get();
}

void Texture2D::OnSamplingChanged() {
    image = {};
    ownTexture = nullptr;
}

// --- RenderTexture ---

RenderTexture::RenderTexture(const Vector2Int &size, int samples) : Texture(size), samples(samples) {}

RenderTexture::~RenderTexture() = default;

Owned<RenderTexture> RenderTexture::Create(int width, int height, std::string name, int samples) {
    Owned<RenderTexture> texture(new RenderTexture(RequireTextureSize(width, height), samples));
    texture->SetName(std::move(name));
    return texture;
}

void RenderTexture::Release() { target = nullptr; }

const GraphicsTexture *RenderTexture::OnItsOwn() {
    if (!target || target->Texture().IsLost())
        target = std::make_unique<RenderTarget>(size, samples, filter, wrap);
    return &target->Texture();
}

void RenderTexture::OnSamplingChanged() { target = nullptr; }

}
