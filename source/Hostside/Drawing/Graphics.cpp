/*
 * Wraps the OpenGL context: it owns the atlas texture, the linked programs and the screen's
 * target, and turns batches into draw calls. A pass runs from Begin, which sets the viewport and
 * the origin, through Show, which reads both again, to End, which resolves samples. EndFrame then
 * tidies the atlas, and Present copies the screen's target to the window. Textures hold a weak
 * pointer to the Graphics object, by which they notice that their context is gone. OpenGL's
 * bindings and masks are shared state, so the order of calls matters throughout.
 */
#include "Hostside/Drawing/Graphics.h"

#include "Hostside/Drawing/Batch.h"
#include "Hostside/Drawing/Material.h"
#include "Hostside/Drawing/Picture.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Window/ScreenArea.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstddef>

namespace Hostside {

// Doesn't keep the object alive: whoever holds the pointer from Start() does. Textures copy this
// pointer when they are made, so that those of an ended context expire, even if another has
// started since.
static std::weak_ptr<Graphics> current;

// Pages are also kept at half and at a quarter of their size.
static constexpr int smallestLevel = 2;
// Counts the full-size level alone. The two smaller ones would add a quarter and a sixteenth to
// it.
static constexpr int64_t pageBytes = int64_t(sizeof(Color32)) * Atlas::pageSize * Atlas::pageSize;

// The units that textures are bound to. FirstPropertyUnit and those after it are for material properties.
enum TextureUnit { AtlasUnit, PictureUnit, FirstPropertyUnit };

// --- Textures and targets ---

static void SetSampling(GLenum kind, GLenum smaller, GLenum larger, GLenum wrap) {
    glTexParameteri(kind, GL_TEXTURE_MIN_FILTER, GLint(smaller));
    glTexParameteri(kind, GL_TEXTURE_MAG_FILTER, GLint(larger));
    glTexParameteri(kind, GL_TEXTURE_WRAP_S, GLint(wrap));
    glTexParameteri(kind, GL_TEXTURE_WRAP_T, GLint(wrap));
}

GraphicsTexture::GraphicsTexture(const Vector2Int &size, std::span<const Color32> pixels, FilterMode filter,
                                 WrapMode wrap)
    : graphics(current), bytes(int64_t(sizeof(Color32)) * size.x * size.y) {
    totalBytes += bytes;
    glGenTextures(1, &number);
    glActiveTexture(GL_TEXTURE0 + PictureUnit);
    glBindTexture(GL_TEXTURE_2D, number);
    // The sampling is set first: it tells the driver for how many levels to reserve memory.
    const bool isSmooth = filter == FilterMode::Bilinear;
    // Without pixels there is nothing to make smaller levels from. A filter that expects levels
    // would then make the texture incomplete, and it would be sampled as black.
    const bool hasLevels = isSmooth && !pixels.empty();
    SetSampling(GL_TEXTURE_2D,
                hasLevels  ? GL_LINEAR_MIPMAP_LINEAR
                : isSmooth ? GL_LINEAR
                           : GL_NEAREST,
                isSmooth ? GL_LINEAR : GL_NEAREST, wrap == WrapMode::Repeat ? GL_REPEAT : GL_CLAMP_TO_EDGE);
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, size.x, size.y, 0, GL_RGBA, GL_UNSIGNED_BYTE,
                 pixels.empty() ? nullptr : pixels.data());
    if (hasLevels)
        glGenerateMipmap(GL_TEXTURE_2D);
}

// No highest level is set, so the filter needs the full chain down to 1 by 1. A size of 8 by 2
// takes four levels: 8 by 2, 4 by 1, 2 by 1 and 1 by 1. The smaller side is kept at 1 where the
// shift would give 0.
GraphicsTexture::GraphicsTexture(const Vector2Int &size, int levels)
    : graphics(current), bytes(int64_t(sizeof(Color32)) * size.x * size.y) {
    totalBytes += bytes;
    glGenTextures(1, &number);
    glActiveTexture(GL_TEXTURE0 + PictureUnit);
    glBindTexture(GL_TEXTURE_2D, number);
    SetSampling(GL_TEXTURE_2D, GL_LINEAR_MIPMAP_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
    for (int level = 0; level < levels; ++level)
        glTexImage2D(GL_TEXTURE_2D, level, GL_RGBA8, std::max(size.x >> level, 1), std::max(size.y >> level, 1), 0,
                     GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
}

// The area counts in pixels of the given level, not of the full size. The rows must follow each
// other without gaps.
void GraphicsTexture::Fill(int level, const RectInt &area, const Color32 *pixels) {
    glActiveTexture(GL_TEXTURE0 + PictureUnit);
    glBindTexture(GL_TEXTURE_2D, number);
    glTexSubImage2D(GL_TEXTURE_2D, level, area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

GraphicsTexture::~GraphicsTexture() {
    totalBytes -= bytes;
    // Once the context is gone, its textures are gone too, and the number could belong to a
    // texture of a newer context. The bytes are subtracted either way.
    if (!IsLost())
        glDeleteTextures(1, &number);
}

static void RequireComplete() {
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        throw InvalidOperationError("The graphics card cannot draw into a texture of this size");
}

// With several samples there are two framebuffers: shapes are drawn into the sampled one, and
// Resolve() copies the result into the one that holds the texture. With one sample, the latter
// serves for both.
RenderTarget::RenderTarget(const Vector2Int &size, int samples, FilterMode filter, WrapMode wrap)
    : size(size), texture(size, {}, filter, wrap) {
    // Notes the bound framebuffer and binds it again at the end, since it may be in use while this target is made.
    GLint bound = 0;
    glGetIntegerv(GL_DRAW_FRAMEBUFFER_BINDING, &bound);
    glGenFramebuffers(1, &framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, texture.Number(), 0);
    if (samples > 1) {
        glGenFramebuffers(1, &sampledFramebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, sampledFramebuffer);
        glGenRenderbuffers(1, &sampledColor);
        glBindRenderbuffer(GL_RENDERBUFFER, sampledColor);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, GL_RGBA8, size.x, size.y);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, sampledColor);
    }
    glGenRenderbuffers(1, &depthAndStencil);
    glBindRenderbuffer(GL_RENDERBUFFER, depthAndStencil);
    glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples > 1 ? samples : 0, GL_DEPTH24_STENCIL8, size.x, size.y);
    // Goes to the framebuffer that was bound last, which is the one that Bind() chooses. With
    // several samples, the texture's own framebuffer thus has colour alone, which is enough for
    // copying and reading.
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER, depthAndStencil);
    RequireComplete();
    glBindFramebuffer(GL_FRAMEBUFFER, GLuint(bound));
}

RenderTarget::~RenderTarget() {
    if (texture.IsLost())
        return;
    // OpenGL ignores buffers that were never made.
    for (const GLuint buffer : {framebuffer, sampledFramebuffer})
        glDeleteFramebuffers(1, &buffer);
    for (const GLuint buffer : {depthAndStencil, sampledColor})
        glDeleteRenderbuffers(1, &buffer);
}

void RenderTarget::Bind() const {
    glBindFramebuffer(GL_FRAMEBUFFER, sampledFramebuffer ? sampledFramebuffer : framebuffer);
}

// Leaves the two framebuffers bound for reading and drawing, so the next pass must bind its own
// target. The copy obeys the scissor test, which has to be off by now.
void RenderTarget::Resolve() const {
    if (!sampledFramebuffer)
        return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, sampledFramebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
    glBlitFramebuffer(0, 0, size.x, size.y, 0, 0, size.x, size.y, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

// Reads from the texture's framebuffer, so a target with several samples must be resolved first.
void RenderTarget::BindForReading() const { glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer); }

// --- The context ---

Graphics *Graphics::Current() { return current.lock().get(); }

std::shared_ptr<Graphics> Graphics::Start() {
    const std::shared_ptr<Graphics> graphics(new Graphics());
    current = graphics;
    // The pointer is set before this, so that Current() already finds the object while the picture
    // is added. The 16 pixels are the 4 by 4 of the size.
    graphics->atlas->white = graphics->atlas->Add({4, 4}, std::vector<Color32>(16, Color32(255, 255, 255)));
    return graphics;
}

Graphics::Graphics() {
    glPixelStorei(GL_UNPACK_ALIGNMENT, 4);
    glEnable(GL_BLEND);
    PrepareVertices();
}

// The weak pointers have expired by the time this runs, so the screen's target, which is destroyed
// after this body, makes no OpenGL calls. Its bytes are subtracted by its own texture; those of
// the atlas have no such owner and are subtracted here.
Graphics::~Graphics() { GraphicsTexture::totalBytes -= atlasPages * pageBytes; }

// The vertex array remembers the index buffer and, for each attribute, the vertex buffer that was
// bound when its pointer was set. It doesn't remember the binding of GL_ARRAY_BUFFER itself, so
// that must be bound again before new vertices are uploaded.
void Graphics::PrepareVertices() {
    glGenVertexArrays(1, &vertexArray);
    glBindVertexArray(vertexArray);
    glGenBuffers(1, &vertexBuffer);
    glGenBuffers(1, &indexBuffer);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);

    struct Attribute {
        GLint count;
        GLenum type;
        GLboolean isNormalized;
        size_t offset;
    };
    // The place in this list is the location in the vertex shader, so both must change together.
    // Colours are normalized, which turns the byte 255 into 1.0, while the two shorts from `page`
    // on arrive as plain numbers.
    const Attribute attributes[] = {{3, GL_FLOAT, GL_FALSE, offsetof(Vertex, position)},
                                    {2, GL_FLOAT, GL_FALSE, offsetof(Vertex, uv)},
                                    {4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color)},
                                    {2, GL_FLOAT, GL_FALSE, offsetof(Vertex, detail)},
                                    {2, GL_SHORT, GL_FALSE, offsetof(Vertex, page)}};
    for (GLuint i = 0; i < std::size(attributes); ++i) {
        const Attribute &attribute = attributes[i];
        glEnableVertexAttribArray(i);
        glVertexAttribPointer(i, attribute.count, attribute.type, attribute.isNormalized, sizeof(Vertex),
                              reinterpret_cast<const void *>(attribute.offset));
    }
}

// --- The atlas ---

// Makes room for at least `count` pages. The atlas begins with as many as a minute of play fills, since a software
// driver may never free a texture that a larger one replaces. A small window needs fewer, as its pictures are smaller.
void Graphics::EnsureAtlasPages(int count) {
    if (count <= atlasPages)
        return;
    GLint window[4];
    glGetIntegerv(GL_VIEWPORT, window);
    const bool isSmall = std::min(window[2], window[3]) <= 720;
    // A viewport of 1280 by 720 counts as small, as its shorter side decides. There, a first
    // request for 1 page makes 2, and a later one for 3 makes exactly 3.
    SetAtlasPages(std::max(count, isSmall ? 2 : Atlas::enoughPages));
}

// Removes empty pages at the end, as each takes 21 MB. Waits for a while first: the removal copies all other pages, and
// a closed popup may soon be opened again.
void Graphics::GiveBackAtlasPages() {
    static constexpr int patience = 600;
    if (atlasPages <= Atlas::enoughPages)
        return;
    std::vector<Atlas::Page> &pages = atlas->pages;
    const auto isEmpty = [](const Atlas::Page &page) {
        int freePixels = 0;
        for (const RectInt &space : page.free)
            freePixels += space.width * space.height;
        // Comparing the sum with the whole page relies on the free spaces not overlapping.
        return freePixels == Atlas::pageSize * Atlas::pageSize;
    };
    // Moves the start of the wait forward as long as the last page is in use, so the 600 frames
    // count from the last frame in which it had a picture.
    if (!isEmpty(pages.back()))
        lastPageUse = FrameTime::FrameCount();
    if (FrameTime::FrameCount() - lastPageUse < patience)
        return;
    // The first page is never empty: it has the white picture.
    while (isEmpty(pages.back()))
        pages.pop_back();
    // The list of pages may now be shorter than the texture has layers. That does no harm:
    // EnsureAtlasPages() compares with the layers, so pages added again later find their room.
    SetAtlasPages(std::max(int(pages.size()), Atlas::enoughPages));
}

// An array texture can't change its number of layers while keeping its content. So a new one is
// made, the layers that both have are copied, and the old one is deleted. Numbers of the old
// texture must not be kept anywhere; Show() binds the current one for each call.
void Graphics::SetAtlasPages(int count) {
    const GLuint before = atlasTexture;
    glGenTextures(1, &atlasTexture);
    glActiveTexture(GL_TEXTURE0 + AtlasUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlasTexture);
    if (epoxy_gl_version() >= 42 || epoxy_has_gl_extension("GL_ARB_texture_storage")) {
        glTexStorage3D(GL_TEXTURE_2D_ARRAY, smallestLevel + 1, GL_RGBA8, Atlas::pageSize, Atlas::pageSize, count);
    } else {
        for (int level = 0; level <= smallestLevel; ++level)
            glTexImage3D(GL_TEXTURE_2D_ARRAY, level, GL_RGBA8, Atlas::pageSize >> level, Atlas::pageSize >> level,
                         count, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
    }
    SetSampling(GL_TEXTURE_2D_ARRAY, GL_LINEAR_MIPMAP_LINEAR, GL_LINEAR, GL_CLAMP_TO_EDGE);
    // The chain ends early here, and without this limit the texture would count as incomplete.
    glTexParameteri(GL_TEXTURE_2D_ARRAY, GL_TEXTURE_MAX_LEVEL, smallestLevel);

    if (before) {
        GLuint framebuffer = 0;
        glGenFramebuffers(1, &framebuffer);
        // Binds for reading alone, so a pass that is under way keeps its target for drawing.
        glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
        // Growing from 2 to 4 pages copies pages 0 and 1 and leaves the others undefined until
        // they are filled. Shrinking from 5 to 3 copies the first three. The levels are copied one
        // by one, so none has to be computed again.
        for (int page = 0; page < std::min(count, atlasPages); ++page) {
            for (int level = 0; level <= smallestLevel; ++level) {
                glFramebufferTextureLayer(GL_READ_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, before, level, page);
                glCopyTexSubImage3D(GL_TEXTURE_2D_ARRAY, level, 0, 0, page, 0, 0, Atlas::pageSize >> level,
                                    Atlas::pageSize >> level);
            }
        }
        glDeleteFramebuffers(1, &framebuffer);
        glDeleteTextures(1, &before);
    }
    // The difference is negative when the atlas shrinks: from 5 to 3 pages, two pages' bytes are
    // subtracted.
    GraphicsTexture::totalBytes += (count - atlasPages) * pageBytes;
    atlasPages = count;
}

void Graphics::FillAtlas(int page, const RectInt &cell, std::span<const Color32> pixels) {
    // Cells are used again for other pictures, perhaps with other bounds, so whatever overlaps the
    // new cell is out of date. If it stayed, IsOpaque() could report a transparent picture as
    // opaque.
    std::erase_if(opaqueCells, [&](const auto &other) { return other.first == page && other.second.Overlaps(cell); });
    if (std::ranges::all_of(pixels, [](const Color32 &pixel) { return pixel.a == 255; }))
        opaqueCells.emplace_back(page, cell);
    glActiveTexture(GL_TEXTURE0 + AtlasUnit);
    glBindTexture(GL_TEXTURE_2D_ARRAY, atlasTexture);
    Picture::Drawing level{cell.Size(), {}};
    for (int i = 0; i <= smallestLevel; ++i) {
        if (i > 0) {
            // The span may point into `level` itself. Halved() has read the old pixels before the
            // assignment replaces them, and the span must then move to the new ones.
            level = Halved(level.size, pixels);
            pixels = level.pixels;
        }
        // The corner is shifted along with the level: a cell at 12 begins at 6 and then at 3. A
        // position that is divisible by 4 keeps its exact place in both smaller levels.
        glTexSubImage3D(GL_TEXTURE_2D_ARRAY, i, cell.x >> i, cell.y >> i, page, level.size.x, level.size.y, 1, GL_RGBA,
                        GL_UNSIGNED_BYTE, pixels.data());
    }
}

// The area is given in fractions of the page, from 0 to 1, and must lie within a single opaque
// cell. One that spans two neighbouring opaque cells gives false, so false doesn't prove that
// anything shows through.
bool Graphics::IsOpaque(int page, const Rect &area) const {
    const Vector2 min = area.Min() * float(Atlas::pageSize);
    const Vector2 max = area.Max() * float(Atlas::pageSize);
    return std::ranges::any_of(opaqueCells, [&](const auto &entry) {
        const RectInt &cell = entry.second;
        return entry.first == page && min.x >= float(cell.x) && min.y >= float(cell.y) && max.x <= float(cell.XMax()) &&
               max.y <= float(cell.YMax());
    });
}

// --- Shaders ---

static constexpr std::string_view vertexCode = R"(#version 330 core
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 coordinates;
layout(location = 2) in vec4 color;
layout(location = 3) in vec2 place;
layout(location = 4) in vec2 kind;
uniform mat4 view;
out vec2 uv;
out vec2 detail;
out vec4 tint;
flat out float page;
flat out float opacity;

void main() {
    gl_Position = view * vec4(position, 1);
    uv = coordinates;
    detail = place;
    tint = vec4(color.rgb * color.a, color.a);
    page = kind.x;
    opacity = 1 - kind.y;
}
)";

// The length is passed along because a string_view need not end with a zero. Errors aren't looked
// at here; they make the linking fail, which ProgramOf() checks.
static GLuint Compile(GLenum stage, std::string_view code) {
    const GLuint shader = glCreateShader(stage);
    const char *text = code.data();
    const auto length = GLint(code.size());
    glShaderSource(shader, 1, &text, &length);
    glCompileShader(shader);
    return shader;
}

static GLuint Link(GLuint vertexShader, GLuint fragmentShader) {
    const GLuint program = glCreateProgram();
    glAttachShader(program, vertexShader);
    glAttachShader(program, fragmentShader);
    glLinkProgram(program);
    return program;
}

static std::string ReportOf(GLuint program, GLuint fragmentShader) {
    char text[2048] = "";
    glGetShaderInfoLog(fragmentShader, sizeof text, nullptr, text);
    // An error in the code is found in the shader's own report. If that is empty, the stages
    // failed to fit together, and the program's report tells why.
    if (!*text)
        glGetProgramInfoLog(program, sizeof text, nullptr, text);
    return text;
}

const Graphics::Program &Graphics::ProgramOf(const Shader &shader) {
    // The entry is made before compiling, so a shader that fails is compiled and reported once and
    // not at every draw. The reference stays valid through the nested call below, since an
    // unordered_map doesn't move its entries when it grows.
    const auto [entry, isNew] = programs.try_emplace(shader.Number());
    Program &program = entry->second;
    if (!isNew)
        return program;

    const GLuint vertexShader = Compile(GL_VERTEX_SHADER, vertexCode);
    const GLuint fragmentShader = Compile(GL_FRAGMENT_SHADER, shader.Code());
    program.number = Link(vertexShader, fragmentShader);
    GLint isLinked = 0;
    glGetProgramiv(program.number, GL_LINK_STATUS, &isLinked);
    if (!isLinked) {
        Console::ContentError("The shader \"" + shader.Name() + "\" cannot be used:\n" +
                              ReportOf(program.number, fragmentShader));
        glDeleteProgram(program.number);
        // The entry takes over the number of the usual program, so later calls for the broken
        // shader draw with that one.
        program = ProgramOf(*Shader::Usual());
    }
    // The shaders stay in existence as long as a program has them attached, so deleting them here
    // just gives up our own hold on them.
    glDeleteShader(vertexShader);
    glDeleteShader(fragmentShader);

    // A uniform that the shader doesn't use gets the place -1, and OpenGL ignores values that are
    // set there.
    program.view = glGetUniformLocation(program.number, "view");
    program.cutoff = glGetUniformLocation(program.number, "cutoff");
    glUseProgram(program.number);
    // A program keeps its uniforms, so the units of these two samplers are set just once. It must
    // be in use for that.
    glUniform1i(glGetUniformLocation(program.number, "atlas"), AtlasUnit);
    glUniform1i(glGetUniformLocation(program.number, "picture"), PictureUnit);
    return program;
}

// The value that the renderer gives, or else the material, or else the shader itself.
static const MaterialProperties::Value &FindValue(const MaterialProperties::Entry &usual, const Material *material,
                                                  const MaterialProperties *overrides) {
    for (const MaterialProperties *values : {overrides, material ? &material->Values() : nullptr}) {
        const MaterialProperties::Value *given = values ? values->Find(usual.name) : nullptr;
        // A value of another type than the shader's own is passed over, and the search goes on. If
        // the renderer gives a vector for a number, the material's number is used.
        if (given && given->index() == usual.value.index())
            return *given;
    }
    return usual.value;
}

// Goes through the properties that the shader declares, so other names in the material or the
// overrides have no effect. All are set for every call, because the program still holds the values
// of the previous one.
void Graphics::SetProperties(const Program &program, const Shader &shader, const Material *material,
                             const MaterialProperties *overrides) {
    GLint unit = FirstPropertyUnit;
    for (const MaterialProperties::Entry &entry : shader.Defaults().Entries()) {
        const GLint place = glGetUniformLocation(program.number, entry.name.Text().c_str());
        const MaterialProperties::Value &value = FindValue(entry, material, overrides);
        if (const float *number = std::get_if<float>(&value)) {
            glUniform1f(place, *number);
        } else if (const Vector4 *vector = std::get_if<Vector4>(&value)) {
            glUniform4f(place, vector->x, vector->y, vector->z, vector->w);
        } else {
            Texture *texture = std::get<Ref<Texture>>(value).Get();
            // Comes before the unit is selected: if a GraphicsTexture has to be made for this, its
            // constructor selects PictureUnit, and the binding below would end up there.
            const GLuint own = texture ? texture->OnItsOwn()->Number() : 0;
            glActiveTexture(GL_TEXTURE0 + GLenum(unit));
            glBindTexture(GL_TEXTURE_2D, own);
            glUniform1i(place, unit++);
        }
    }
}

// --- Drawing ---

const RenderTarget &Graphics::ScreenTarget() {
    // A change of the window's size replaces the target, so references from earlier calls must not
    // be kept across it. The new target's content is undefined until it is drawn.
    const Vector2Int size = ScreenArea::Window().Size();
    if (!screen || screen->Size() != size)
        screen = std::make_unique<RenderTarget>(size, 1, FilterMode::Bilinear, WrapMode::Clamp);
    return *screen;
}

const RenderTarget &Graphics::TargetOf(RenderTexture *texture) {
    if (!texture)
        return ScreenTarget();
    // Called for its effect alone, before `target` is used.
    texture->OnItsOwn();
    return *texture->target;
}

void Graphics::Begin(const RenderTarget &target, const RectInt &viewport, const std::optional<Color> &background) {
    target.Bind();
    // Kept for Show(), which moves the clips of calls by it. With an origin of (100, 50), a
    // viewport at (10, 0) begins at (110, 50).
    origin = &target == screen.get() ? ScreenArea::Origin() : Vector2Int();
    const Vector2Int corner = viewport.Position() + origin;
    glViewport(corner.x, corner.y, viewport.width, viewport.height);
    glEnable(GL_SCISSOR_TEST);
    glScissor(corner.x, corner.y, viewport.width, viewport.height);
    // Clearing obeys these masks, and the last call of an earlier pass may have switched off depth
    // or colour. It obeys the scissor too, so the rest of the target stays as it is.
    glDepthMask(GL_TRUE);
    glStencilMask(0xFF);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT);
    if (background) {
        glClearColor(background->r * background->a, background->g * background->a, background->b * background->a,
                     background->a);
        glClear(GL_COLOR_BUFFER_BIT);
    }
}

static void SetBlending(BlendMode mode) {
    // Colours are already multiplied by their alpha, hence GL_ONE. Multiplying gives source *
    // target + target * (1 - alpha): an opaque 0.5 over 0.8 gives 0.4, and a fully transparent
    // pixel leaves 0.8.
    glBlendFunc(mode == BlendMode::Multiply ? GL_DST_COLOR : GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
}

static void SetStencil(const Stencil &stencil) {
    if (stencil.test == Stencil::Test::None && stencil.write == Stencil::Write::None) {
        glDisable(GL_STENCIL_TEST);
    } else {
        // Both tables are indexed by the enums' values, so their order must match. OpenGL compares
        // the count with the stored value, in this order: with a count of 2, GL_LEQUAL passes
        // where 2 or more is stored, and GL_GREATER where 0 or 1 is.
        static constexpr GLenum tests[] = {GL_ALWAYS, GL_LEQUAL, GL_GREATER};
        static constexpr GLenum writes[] = {GL_KEEP, GL_INCR, GL_DECR};
        glEnable(GL_STENCIL_TEST);
        glStencilFunc(tests[size_t(stencil.test)], stencil.count, 0xFF);
        glStencilOp(GL_KEEP, GL_KEEP, writes[size_t(stencil.write)]);
    }
    // Shapes that write the stencil are masks, which leave no colour of their own.
    const GLboolean isShown = stencil.write == Stencil::Write::None;
    glColorMask(isShown, isShown, isShown, isShown);
}

static void SetDepth(bool isUsed) {
    (isUsed ? glEnable : glDisable)(GL_DEPTH_TEST);
    glDepthMask(isUsed);
    // Shapes at equal depth pass, so the later one covers the earlier, as it does without depth.
    glDepthFunc(GL_LEQUAL);
}

void Graphics::Show(const Batch &batch, const Matrix4x4 &view, uint32_t firstSeen) {
    if (batch.Calls().empty())
        return;
    // This is the viewport from Begin() and already contains the origin, while the clips of calls
    // don't and have it added below.
    GLint viewport[4];
    glGetIntegerv(GL_VIEWPORT, viewport);
    // Must come before the indices are uploaded, as the binding of the index buffer belongs to the
    // vertex array.
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, GLsizeiptr(batch.Vertices().size() * sizeof(Vertex)), batch.Vertices().data(),
                 GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, GLsizeiptr(batch.Indices().size() * sizeof(uint32_t)), batch.Indices().data(),
                 GL_STREAM_DRAW);

    for (const Batch::Call &call : batch.Calls()) {
        if (call.clearsStencil) {
            // Clearing obeys the scissor, which may still be the clip of the previous call.
            glScissor(viewport[0], viewport[1], viewport[2], viewport[3]);
            glClear(GL_STENCIL_BUFFER_BIT);
        }
        RectInt clip(viewport[0], viewport[1], viewport[2], viewport[3]);
        if (call.clip)
            clip = {call.clip->Position() + origin, call.clip->Size()};
        const uint32_t end = call.firstIndex + call.indexCount;
        // A call with the indices 30 to 41 has the end 42. If firstSeen is 36, its last 6 indices
        // are drawn; if it is 60, the call is hidden and starts at 30 again, clipped to one pixel.
        uint32_t first = std::max(call.firstIndex, firstSeen);
        // If a draw call is hidden, one pixel of it is drawn all the same, so that its textures and shaders are ready
        // when it becomes visible. Masks are drawn whole, since later calls may need them.
        if (first >= end) {
            first = call.firstIndex;
            if (call.stencil.write == Stencil::Write::None)
                clip.width = clip.height = 1;
        }
        // OpenGL rejects a negative size and would keep the previous scissor, so an inverted clip
        // becomes an empty one.
        glScissor(clip.x, clip.y, std::max(clip.width, 0), std::max(clip.height, 0));

        const Shader &shader = call.material ? call.material->Shader() : *Shader::Usual();
        const Program &program = ProgramOf(shader);
        glUseProgram(program.number);
        glUniformMatrix4fv(program.view, 1, GL_FALSE, view.elements.data());
        // Masks and visible shapes can share a program, so the cutoff is set in both cases, lest a
        // mask's value stay in force.
        glUniform1f(program.cutoff, call.stencil.write == Stencil::Write::None ? -1 : call.stencil.cutoff);
        SetProperties(program, shader, call.material, batch.OverridesOf(call));
        SetBlending(call.material ? call.material->Blend() : BlendMode::Normal);
        SetStencil(call.stencil);
        SetDepth(call.material && call.material->UsesDepth());

        glActiveTexture(GL_TEXTURE0 + AtlasUnit);
        glBindTexture(GL_TEXTURE_2D_ARRAY, atlasTexture);
        // Bound after SetProperties(), which may have used this unit while making textures.
        glActiveTexture(GL_TEXTURE0 + PictureUnit);
        glBindTexture(GL_TEXTURE_2D, call.texture ? call.texture->OnItsOwn()->Number() : 0);
        // The offset is in bytes: the index 36 begins at byte 144.
        glDrawElements(GL_TRIANGLES, GLsizei(end - first), GL_UNSIGNED_INT,
                       reinterpret_cast<const void *>(first * sizeof(uint32_t)));
    }
}

void Graphics::End(const RenderTarget &target) {
    // Must come first, or resolving would copy no more than the last call's clip.
    glDisable(GL_SCISSOR_TEST);
    target.Resolve();
}

void Graphics::EndFrame() {
    // Goes first, so that a page whose last cells are freed here already counts as empty below.
    atlas->FreeLeftCells();
    GiveBackAtlasPages();
}

// Copies the drawn picture to the window, in place of glBlitFramebuffer: for that, a software driver compiles a shader
// at each start, while it remembers this one.
static constexpr std::string_view copyingVertexCode = R"(#version 330 core
layout(location = 0) in vec3 position;
void main() { gl_Position = vec4(position, 1); }
)";
static constexpr std::string_view copyingCode = R"(#version 330 core
uniform sampler2D picture;
out vec4 result;
void main() { result = texelFetch(picture, ivec2(gl_FragCoord.xy), 0); }
)";

void Graphics::Present(const Vector2Int &windowSize) {
    const RenderTarget &target = ScreenTarget();
    // The scissor would limit both ways of copying.
    glDisable(GL_SCISSOR_TEST);
    target.BindForReading();
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    if (target.Size() != windowSize) {
        glBlitFramebuffer(0, 0, target.Size().x, target.Size().y, 0, 0, windowSize.x, windowSize.y, GL_COLOR_BUFFER_BIT,
                          GL_LINEAR);
        return;
    }
    // The program that copies is kept under the key 0, since the numbers of shaders begin at 1.
    GLuint &copying = programs[0].number;
    if (!copying) {
        copying = Link(Compile(GL_VERTEX_SHADER, copyingVertexCode), Compile(GL_FRAGMENT_SHADER, copyingCode));
        glUseProgram(copying);
        glUniform1i(glGetUniformLocation(copying, "picture"), PictureUnit);
    }
    // One triangle covers the window: the visible square from -1 to 1 lies inside it, with its
    // corner (1, 1) just on the long edge. The parts outside are cut off.
    const Vertex corners[] = {{{-1, -1}}, {{3, -1}}, {{-1, 3}}};
    glBindVertexArray(vertexArray);
    glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
    glBufferData(GL_ARRAY_BUFFER, sizeof corners, corners, GL_STREAM_DRAW);
    glViewport(0, 0, windowSize.x, windowSize.y);
    // The picture replaces what the window held, whatever its alpha. Blending is switched on again
    // at the end, since nothing but the constructor does so otherwise.
    glDisable(GL_BLEND);
    SetStencil({});
    SetDepth(false);
    glUseProgram(copying);
    glActiveTexture(GL_TEXTURE0 + PictureUnit);
    glBindTexture(GL_TEXTURE_2D, target.Texture().Number());
    glDrawArrays(GL_TRIANGLES, 0, 3);
    glEnable(GL_BLEND);
}

// The area counts from the target's own corner, and no origin is added to it as in Begin(). The
// call waits until the card has finished the drawing.
std::vector<Color32> Graphics::Read(const RenderTarget &target, const RectInt &area) {
    std::vector<Color32> pixels(size_t(area.width) * size_t(area.height));
    target.BindForReading();
    glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
    return pixels;
}

}
