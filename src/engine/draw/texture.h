// Pictures on the graphics card.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/math.h"
#include "engine/reflect.h"

struct SDL_Texture;

// Plain RGBA pixels, 8 bits each, top row first.
struct Pixels {
    int width = 0, height = 0;
    std::vector<uint32_t> data; // red in the lowest byte

    uint32_t& At(int x, int y) { return data[size_t(y) * size_t(width) + size_t(x)]; }
    void SavePng(const std::string& file) const; // throws when it can't be written
};

class Texture {
public:
    enum class Use { Still, Changing, Target }; // a target can be drawn into
    enum class Filter { Smooth, Nearest };      // nearest: pixels stay sharp squares
    Texture(int width, int height, Use use, Filter filter = Filter::Smooth);
    explicit Texture(const Pixels& pixels, Filter filter = Filter::Smooth);
    ~Texture();
    Texture(const Texture&) = delete;
    Texture& operator=(const Texture&) = delete;

    void Update(int x, int y, const Pixels& part);
    // The same in two steps, of which the first, slow one may run beside the game.
    static void Prepare(Pixels& pixels);
    void UpdatePrepared(int x, int y, const Pixels& part);
    Pixels Read() const; // slow: the graphics card has to finish first

    const int width, height;
    SDL_Texture* const handle; // colours are multiplied by alpha in there, so that no edge has a fringe

    // A part of the picture in another form, on a small texture of its own.
    struct Form {
        const Texture* texture;
        vec2 scale, offset;
        vec2 Place(vec2 uv) const { return uv * scale + offset; }
    };
    // Without its colours, and as a white shape: laid over the picture they make it grey or bright.
    // Made when they are first needed.
    Form Greyed(const Rect& uv) const { return InForm(grey, uv); }
    Form Whitened(const Rect& uv) const { return InForm(white, uv); }
    void PixelsChanged() { grey.clear(), white.clear(); }

private:
    struct Part {
        Rect area; // in pixels, from the top left
        std::unique_ptr<Texture> texture;
    };
    mutable std::vector<Part> grey, white;
    Form InForm(std::vector<Part>& parts, const Rect& uv) const;
    std::unique_ptr<Texture> Whiten(ivec2 corner, ivec2 extent) const;
    std::unique_ptr<Texture> Recolour(ivec2 corner, ivec2 extent, bool toWhite) const; // slow, as Read
    Pixels ReadCard(int x, int y, int partWidth, int partHeight) const;                // as the card holds them
};

// Textures to draw into for a while: portraits, banners. Whoever takes one gives it back.
class TexturePool {
public:
    static std::shared_ptr<Texture> Take(int width = 256, int height = 256);
    static void Release(std::shared_ptr<Texture> texture);
    static int Out();    // how many are taken
    static void Clear(); // frees those that wait
};

// A picture of the game, in interface units.
struct Sprite {
    std::string name;
    vec2 size{0};
    Insets border; // corners that keep their size when it is stretched; such a picture isn't trimmed

    // Where its pixels are on the graphics card. They get there when somebody first asks, in the
    // fineness that fits: scale is how many pixels of the screen one unit of the picture takes.
    // Good for this frame.
    struct Piece {
        const Texture* texture = nullptr;
        Rect uv;    // 0 to 1; min is the lower left corner
        Rect inner; // the part that has pixels, as shares of the whole: empty edges are trimmed
    };
    Piece At(float scale) const;
    Rect Inner() const; // the part that has pixels, as shares of the whole; needs no screen
};

class Sprites {
public:
    static const Sprite* Find(std::string_view name); // none when there is no such picture; needs no screen
    static void Release();       // frees the graphics card; what is drawn again comes back on its own
    static void ReleaseUnused(); // only what isn't shown any more in half a second

    // Seconds of a frame that may go into loading; a picture that isn't there yet is shown in a coarser
    // form for a moment. None given: each is loaded as soon as it is drawn.
    static inline std::optional<float> timeForLoading;
    static void Step();   // before the pictures of a frame are drawn
    static void Reload(); // after the pictures were baked again
};

// A field that names a sprite.
class SpriteRef {
public:
    SpriteRef() = default;
    SpriteRef(std::string_view name) : name(name), sprite(Sprites::Find(name)) {}
    SpriteRef(const Sprite* sprite) : name(sprite ? sprite->name : ""), sprite(sprite) {}

    const std::string& Name() const { return name; }
    const Sprite* Get() const { return sprite; }
    const Sprite* operator->() const { return sprite; }
    explicit operator bool() const { return sprite != nullptr; }

private:
    std::string name;
    const Sprite* sprite = nullptr;
};
void ReadCustom(const Json& json, SpriteRef& value, JsonForm form); // in data files it must exist
void WriteCustom(const SpriteRef& value, std::string& out, JsonForm form);
