#include "Hostside/Drawing/Picture.h"

#include "Foundation/Files.h"
#include "Foundation/Numbers.h"
#include "Foundation/Text.h"
#include "Hostside/Bundles/BundleCache.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Drawing/Graphics.h"
#include "Hostside/Frames/Background.h"

#include <gdk-pixbuf/gdk-pixbuf.h>
#include <librsvg/rsvg.h>
#include <zlib.h>

#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>

namespace Hostside {

namespace {

// Frees objects that the libraries have allocated.
template <auto free>
struct Free {
    void operator()(auto *object) const { free(object); }
};
template <typename T>
using Held = std::unique_ptr<T, Free<g_object_unref>>;
using Surface = std::unique_ptr<cairo_surface_t, Free<cairo_surface_destroy>>;
using Context = std::unique_ptr<cairo_t, Free<cairo_destroy>>;

struct Failure {
    ~Failure() { g_clear_error(&error); }
    [[noreturn]] void Throw() const {
        throw FormatError("The picture cannot be read: " + Trim(error ? error->message : "unknown format"));
    }
    GError *error = nullptr;
};

Vector2Int RequireSize(double width, double height) {
    const bool fits = width >= 1 && height >= 1 && width <= Picture::largestSide && height <= Picture::largestSide;
    if (!fits)
        throw FormatError("A picture must be 1 to " + std::to_string(Picture::largestSide) + " pixels wide and high");
    return {int(std::ceil(width)), int(std::ceil(height))};
}

// Reads the size from the picture's first tag, where almost every picture has it in plain numbers. The library would
// read all shapes first, which takes far longer. Returns nullopt if there is no such size, or if the file isn't whole.
std::optional<Vector2> SizeInFirstTag(std::string_view file) {
    struct Found {
        bool hasBegun = false;
        Vector2 size;
    } found;
    GMarkupParser parser{};
    parser.start_element = [](GMarkupParseContext *, const char *, const char **names, const char **values,
                              gpointer result, GError **) {
        auto &[hasBegun, size] = *static_cast<Found *>(result);
        if (std::exchange(hasBegun, true))
            return;
        for (; *names; ++names, ++values) {
            const std::string_view name = *names;
            if (name == "width" || name == "height")
                (name == "width" ? size.x : size.y) = TryParse<float>(*values).value_or(0);
        }
    };
    const std::unique_ptr<GMarkupParseContext, Free<g_markup_parse_context_free>> context(
        g_markup_parse_context_new(&parser, GMarkupParseFlags(0), &found, nullptr));
    const bool isWhole = g_markup_parse_context_parse(context.get(), file.data(), gssize(file.size()), nullptr) &&
                         g_markup_parse_context_end_parse(context.get(), nullptr);
    return isWhole && found.size.x > 0 && found.size.y > 0 ? std::optional(found.size) : std::nullopt;
}

class ShapePicture final : public Picture {
public:
    explicit ShapePicture(ByteView file) {
        source = file.Text();
        if (const std::optional<Vector2> told = SizeInFirstTag(source)) {
            size = RequireSize(told->x, told->y);
            return;
        }
        double width = 0;
        double height = 0;
        rsvg_handle_get_intrinsic_size_in_pixels(ReadShapes().get(), &width, &height);
        size = RequireSize(width, height);
    }

    bool IsMadeOfShapes() const override { return true; }

    std::vector<Color32> Draw(const Vector2Int &pixels) const override {
        std::vector<Color32> result(size_t(pixels.x) * size_t(pixels.y), Color32(0, 0, 0, 0));
        const Surface surface(cairo_image_surface_create_for_data(reinterpret_cast<unsigned char *>(result.data()),
                                                                  CAIRO_FORMAT_ARGB32, pixels.x, pixels.y,
                                                                  pixels.x * int(sizeof(Color32))));
        const Context context(cairo_create(surface.get()));
        // Width and height are scaled separately, so that the picture fills all pixels even if its proportions differ a
        // little from theirs.
        cairo_scale(context.get(), double(pixels.x) / size.x, double(pixels.y) / size.y);
        const RsvgRectangle whole{0, 0, double(size.x), double(size.y)};
        Failure failure;
        if (!rsvg_handle_render_document(ReadShapes().get(), context.get(), &whole, &failure.error))
            failure.Throw();

        // Converts the library's numbers into colours, and turns the rows round, since the library's first row is the
        // top one.
        cairo_surface_finish(surface.get());
        for (Color32 &pixel : result) {
            const auto number = std::bit_cast<uint32_t>(pixel);
            pixel = Color32(uint8_t(number >> 16), uint8_t(number >> 8), uint8_t(number), uint8_t(number >> 24));
        }
        const auto row = [&](int y) { return result.begin() + ptrdiff_t(y) * pixels.x; };
        for (int y = 0; y < pixels.y / 2; ++y)
            std::swap_ranges(row(y), row(y + 1), row(pixels.y - 1 - y));
        return result;
    }

private:
    // The shapes aren't kept, since most pictures are drawn only once.
    Held<RsvgHandle> ReadShapes() const {
        Failure failure;
        const auto *bytes = reinterpret_cast<const guint8 *>(source.data());
        Held<RsvgHandle> shapes(rsvg_handle_new_from_data(bytes, source.size(), &failure.error));
        if (!shapes)
            failure.Throw();
        return shapes;
    }
};

Picture::Drawing UnpackPixels(ByteView file, const char *format) {
    Failure failure;
    const Held<GdkPixbufLoader> loader(gdk_pixbuf_loader_new_with_type(format, &failure.error));
    if (!loader)
        failure.Throw();
    // Whether a side is longer than allowed. The decoder tells the size before it takes any memory for the pixels.
    bool isTooLarge = false;
    const auto checkSize = [](GdkPixbufLoader *decoder, int width, int height, gpointer tooLarge) {
        if (width > Picture::largestSide || height > Picture::largestSide) {
            *static_cast<bool *>(tooLarge) = true;
            gdk_pixbuf_loader_set_size(decoder, 1, 1);
        }
    };
    g_signal_connect(loader.get(), "size-prepared", G_CALLBACK(+checkSize), &isTooLarge);
    const bool isRead = gdk_pixbuf_loader_write(loader.get(), file.data(), file.size(), &failure.error);
    const bool isComplete = gdk_pixbuf_loader_close(loader.get(), isRead ? &failure.error : nullptr);
    const GdkPixbuf *decoded = gdk_pixbuf_loader_get_pixbuf(loader.get());
    if (!isRead || !isComplete || !decoded)
        failure.Throw();

    Picture::Drawing result;
    result.size = RequireSize(isTooLarge ? 0 : gdk_pixbuf_get_width(decoded), gdk_pixbuf_get_height(decoded));
    const int channels = gdk_pixbuf_get_n_channels(decoded);
    const guint8 *bytes = gdk_pixbuf_read_pixels(decoded);
    result.pixels.reserve(size_t(result.size.x) * size_t(result.size.y));
    for (int y = result.size.y - 1; y >= 0; --y) {
        const guint8 *pixel = bytes + ptrdiff_t(y) * gdk_pixbuf_get_rowstride(decoded);
        for (int x = 0; x < result.size.x; ++x, pixel += channels)
            result.pixels.push_back(
                Premultiply({pixel[0], pixel[1], pixel[2], channels == 4 ? pixel[3] : uint8_t(255)}));
    }
    return result;
}

// The size of an undamaged PNG; nullopt for anything else, and for a size that isn't allowed.
std::optional<Vector2Int> SizeOfWholePng(ByteView file) {
    const auto number = [&](size_t place) {
        return uint32_t(file[place]) << 24 | uint32_t(file[place + 1]) << 16 | uint32_t(file[place + 2]) << 8 |
               uint32_t(file[place + 3]);
    };
    // After the signature come chunks: a length, a name, the content and a checksum.
    constexpr size_t signature = 8, frame = 12;
    for (size_t part = signature; part + frame <= file.size();) {
        const size_t length = number(part);
        if (length > file.size() - part - frame || crc32_z(0, &file[part + 4], length + 4) != number(part + 8 + length))
            return std::nullopt;
        if (file.Text().substr(part + 4, 4) == "IEND") {
            const uint32_t width = number(signature + 8), height = number(signature + 12);
            const bool fits = std::min(width, height) > 0 && std::max(width, height) <= uint32_t(Picture::largestSide);
            return fits ? std::optional(Vector2Int(int(width), int(height))) : std::nullopt;
        }
        part += frame + length;
    }
    return std::nullopt;
}

class PixelPicture final : public Picture {
public:
    PixelPicture(ByteView file, const char *format, const std::optional<Vector2Int> &knownSize = {}) {
        const bool isAhead = knownSize && Graphics::Current() && !SteppedTime::IsOn();
        const auto unpack = [copy = file.Copy(), format] { return UnpackPixels(copy, format); };
        unpacked = (isAhead ? InBackground(unpack) : std::async(std::launch::deferred, unpack)).share();
        size = knownSize ? *knownSize : unpacked.get().size;
    }

    bool IsMadeOfShapes() const override { return false; }
    std::vector<Color32> Draw(const Vector2Int &) const override { return unpacked.get().pixels; }

private:
    std::shared_future<Drawing> unpacked;
};

}

std::shared_ptr<const Picture> Picture::Decode(ByteView file) {
    // Unpacking a large file would hold up the frame, so another thread does it.
    constexpr size_t large = 32 << 10;
    if (file.Text().starts_with("\x89PNG"))
        return std::make_shared<PixelPicture>(file, "png", file.size() > large ? SizeOfWholePng(file) : std::nullopt);
    if (file.Text().starts_with("\xFF\xD8"))
        return std::make_shared<PixelPicture>(file, "jpeg");
    return std::make_shared<ShapePicture>(file);
}

// The other thread decodes the file again, so that the threads share nothing.
void Picture::BeginDrawing(const Vector2Int &pixels) const {
    drawing = InBackground([file = source, pixels] { return DrawOnce(file, pixels); });
}

std::optional<Picture::Drawing> Picture::TakeDrawing() const {
    if (!IsDrawing() || drawing.wait_for(std::chrono::seconds(0)) == std::future_status::timeout)
        return std::nullopt;
    try {
        return drawing.get();
    } catch (const FormatError &) {
        // Needs no report: the texture has already drawn this file at a smaller size, and reported the error then.
        return std::nullopt;
    }
}

static std::filesystem::path DrawingsFolder() { return Folders::Cache() / "pictures"; }

static BundleVersion VersionOf(const std::string &file, const Vector2Int &size) {
    return {ToText(size.x) + "x" + ToText(size.y), ToHex(Md5(file))};
}

void DrawAhead(const std::string &file, const Vector2Int &size) {
    if (!BundleCache(DrawingsFolder()).IsVersionCached(VersionOf(file, size)))
        DrawOnce(file, size);
}

Picture::Drawing DrawOnce(const std::string &file, const Vector2Int &size) {
    const auto draw = [&] { return Picture::Drawing{size, Picture::Decode(file)->Draw(size)}; };
    // In stepped time the cache is not used, since each run begins with empty folders.
    if (SteppedTime::IsOn())
        return draw();
    BundleCache cache(DrawingsFolder());
    const BundleVersion version = VersionOf(file, size);
    try {
        if (cache.IsVersionCached(version)) {
            std::vector<Color32> pixels(size_t(size.x) * size_t(size.y));
            const Bytes kept = DecompressFromFile(BundleCache::FileOf(cache.Folder(), version));
            if (kept.size() == pixels.size() * sizeof(Color32)) {
                std::memcpy(pixels.data(), kept.data(), kept.size());
                return {size, std::move(pixels)};
            }
        }
    } catch (const Error &) {
        // The cached file is damaged, or has just been removed, so the picture is drawn again below.
    }
    Picture::Drawing drawing = draw();
    try {
        cache.SetLimits(TimeSpan::FromDays(90), 64 << 20);
        const auto *bytes = reinterpret_cast<const uint8_t *>(drawing.pixels.data());
        cache.Store(version, GZipCompress(ByteView(bytes, drawing.pixels.size() * sizeof(Color32))));
    } catch (const FileError &) {
        // The drawing could not be cached, so the next start makes it again.
    }
    return drawing;
}

// Adds up two channels at a time, with a byte of room above each.
static Color32 MeanOf(Color32 a, Color32 b, Color32 c, Color32 d) {
    const auto mean = [&](int shift) {
        constexpr uint32_t channels = 0x00FF00FF;
        const auto of = [=](Color32 pixel) { return std::bit_cast<uint32_t>(pixel) >> shift & channels; };
        return ((of(a) + of(b) + of(c) + of(d) + 0x00020002) >> 2 & channels) << shift;
    };
    return std::bit_cast<Color32>(mean(0) | mean(8));
}

Picture::Drawing Halved(const Vector2Int &size, std::span<const Color32> pixels) {
    const Vector2Int half = Math::Max(Vector2Int(size.x / 2, size.y / 2), Vector2Int::One);
    std::vector<Color32> result(size_t(half.x) * size_t(half.y));
    const int right = size.x > 1 ? 1 : 0;
    const int up = size.y > 1 ? size.x : 0;
    Color32 *mean = result.data();
    for (int y = 0; y < half.y; ++y) {
        const Color32 *pixel = pixels.data() + ptrdiff_t(2 * y) * size.x;
        for (int x = 0; x < half.x; ++x, pixel += 2)
            *mean++ = MeanOf(pixel[0], pixel[right], pixel[up], pixel[up + right]);
    }
    return {half, std::move(result)};
}

std::string EncodePng(const Vector2Int &size, const std::vector<Color32> &pixels) {
    std::vector<guint8> rows;
    rows.reserve(pixels.size() * 4);
    for (int y = size.y - 1; y >= 0; --y) {
        for (int x = 0; x < size.x; ++x) {
            const Color32 &pixel = pixels[size_t(y) * size_t(size.x) + size_t(x)];
            rows.insert(rows.end(), {pixel.r, pixel.g, pixel.b, pixel.a});
        }
    }
    const Held<GdkPixbuf> picture(gdk_pixbuf_new_from_data(rows.data(), GDK_COLORSPACE_RGB, true, 8, size.x, size.y,
                                                           size.x * 4, nullptr, nullptr));
    gchar *bytes = nullptr;
    gsize count = 0;
    Failure failure;
    if (!gdk_pixbuf_save_to_buffer(picture.get(), &bytes, &count, "png", &failure.error, nullptr))
        failure.Throw();
    const std::unique_ptr<gchar, Free<g_free>> held(bytes);
    return {bytes, count};
}

// Checks for opaque pixels first: most pixels are opaque, and a whole screen has many.
Color32 Premultiply(const Color32 &color) {
    if (color.a == 255)
        return color;
    const auto scaled = [&](uint8_t channel) { return uint8_t((channel * color.a + 127) / 255); };
    return {scaled(color.r), scaled(color.g), scaled(color.b), color.a};
}

Color32 Unpremultiply(const Color32 &color) {
    if (color.a == 255)
        return color;
    if (color.a == 0)
        return {0, 0, 0, 0};
    const auto scaled = [&](uint8_t channel) {
        return uint8_t(std::min(255, (channel * 255 + color.a / 2) / color.a));
    };
    return {scaled(color.r), scaled(color.g), scaled(color.b), color.a};
}

}
