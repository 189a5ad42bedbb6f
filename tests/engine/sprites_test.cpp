/*
 * Checks sprites from the lookup by name to the pixels they leave. Most tests open a small hidden
 * screen, draw into a texture or onto the screen and read the pixels back. A sprite gives a piece
 * of a texture that suits the scale it is asked for, and this can be released, loaded step by step
 * or lost with the graphics card, so the tests compare pictures or textures before and after. The
 * player test does the same with a running app and includes letters.
 */
#include "engine/draw/screen.h"

#include <thread>

#include <SDL2/SDL_events.h>

#include "engine/assets.h"
#include "engine/draw/draw.h"
#include "engine/draw/draw_frame.h"
#include "engine/draw/picture_file.h"
#include "engine/draw/view.h"
#include "engine/object.h"
#include "engine/ui/canvas.h"
#include "engine/ui/font.h"
#include "engine/ui/image.h"
#include "engine/ui/label.h"
#include "support/player.h"

TEST(Sprites, AreKnownByNameWithoutAScreen) {
    auto* button = Sprites::Find("button-honey");
    ASSERT_TRUE(button);
    EXPECT_EQ(button->size, vec2(240, 144));
    EXPECT_EQ(button->border.left, 60);
    EXPECT_TRUE(Sprites::Find("icon:crossed-swords"));
    EXPECT_TRUE(Sprites::Find("sticker:crossed-swords"));
    EXPECT_FALSE(Sprites::Find("button-hone"));
    EXPECT_FALSE(Sprites::Find("zzz"));
}

TEST(Sprites, HaveTheFinenessThatTheScreenShows) {
    Screen::Open({.width = 64, .height = 64, .hidden = true});
    // A shared_ptr calls its deleter even for a null pointer, so the screen is closed also when an
    // ASSERT leaves the test early.
    auto close = std::shared_ptr<void>(nullptr, [](void*) { Screen::Close(); });
    auto* foe = Sprites::Find("enemy-MossSnail");
    ASSERT_TRUE(foe);
    auto pixelsWide = [&](float scale) {
        auto piece = foe->At(scale);
        // The uv width is a share of the texture: 0.25 of 1024 is 256 pixels. Divided by an inner
        // width of 0.5, that makes 512 for the whole sprite.
        return piece.uv.Size().x * float(piece.texture->width) / piece.inner.Size().x;
    };
    for (float scale : {0.1f, 0.3f, 0.7f, 1.5f}) {
        // A sprite 400 wide at scale 0.3 needs 120 pixels; from 96 to 240 will do. Too few would
        // look blurred, too many waste memory.
        float needed = foe->size.x * scale;
        EXPECT_GE(pixelsWide(scale), needed * 0.8f) << scale;
        EXPECT_LE(pixelsWide(scale), needed * 2) << scale;
    }
    // Asking again for the same scale must give the same texture, not load another.
    auto before = foe->At(0.3f);
    EXPECT_EQ(foe->At(0.3f).texture, before.texture);

    Sprites::Release();
    // Made after the guard that closes the screen, so it is destroyed before it, while the
    // graphics still exist.
    Texture target(64, 64, Texture::Use::Target);
    Draw::SetTarget(&target, vec2(64));
    Draw::Picture(foe, {}, mat4(1), {vec2(0), vec2(64)});
    auto pixels = target.Read();
    // Alpha is the top byte, so anything not fully transparent counts.
    auto visible = std::count_if(pixels.data.begin(), pixels.data.end(), [](uint32_t pixel) { return pixel >> 24; });
    EXPECT_GT(visible, 64 * 64 / 4);
    // The sprite's shape must leave some of the square empty.
    EXPECT_LT(visible, 64 * 64);
    Sprites::Release();
}

TEST(Sprites, ShineByNightWhereTheyAreMarked) {
    Screen::Open({.width = 64, .height = 64, .hidden = true});
    auto close = std::shared_ptr<void>(nullptr, [](void*) { Screen::Close(); });
    auto* foe = Sprites::Find("enemy-MossSnail");
    // A sprite without marks gives null here.
    EXPECT_FALSE(LightsOf(*Sprites::Find("button-honey")));
    ASSERT_TRUE(LightsOf(*foe));
    Texture target(64, 64, Texture::Use::Target);
    Draw::SetTarget(&target, vec2(64));
    Draw::Picture(LightsOf(*foe), {}, mat4(1), {vec2(0), vec2(64)});
    auto pixels = target.Read();
    auto alphaAt = [&](int x, int y) { return pixels.At(x, y) >> 24; };
    EXPECT_GT(alphaAt(4, 39), 200u); // an eye
    EXPECT_EQ(alphaAt(50, 39), 0u);  // the shell
    Sprites::Release();
}

TEST(Sprites, TurnGreyOrWhiteWithinTheirShape) {
    Screen::Open({.width = 64, .height = 64, .hidden = true});
    auto close = std::shared_ptr<void>(nullptr, [](void*) { Screen::Close(); });
    Texture target(64, 64, Texture::Use::Target);
    auto draw = [&](const Look& look) {
        Draw::SetTarget(&target, vec2(64));
        // A neighbour on the same texture, whose form must stay out of this one.
        Draw::Picture(Sprites::Find("enemy-Aphid"), look, mat4(1), {vec2(-64), vec2(0)});
        Draw::Picture(Sprites::Find("enemy-MossSnail"), look, mat4(1), {vec2(0), vec2(64)});
        return target.Read().data;
    };
    Look greyLook, whiteLook;
    // The cover keeps its default colour, which the check for white below relies on.
    greyLook.grey = whiteLook.cover.a = 1;
    auto plain = draw({}), grey = draw(greyLook), white = draw(whiteLook);
    for (size_t i = 0; i < plain.size(); i++) {
        uint32_t alpha = plain[i] >> 24;
        // The looks may change colours but not the shape. ASSERT stops at the first wrong pixel
        // instead of reporting up to 4096.
        ASSERT_NEAR(grey[i] >> 24, alpha, 2);
        ASSERT_NEAR(white[i] >> 24, alpha, 2);
        // Fainter pixels, as at soft edges, are compared by alpha alone.
        if (alpha < 200) continue;
        // Red is the lowest byte, and shifts bind before &: 0xFF804020 gives red 0x20, green 0x40
        // and blue 0x80.
        uint32_t red = grey[i] & 255, green = grey[i] >> 8 & 255, blue = grey[i] >> 16 & 255;
        ASSERT_NEAR(red, green, 3);
        ASSERT_NEAR(green, blue, 3);
        ASSERT_GE(white[i] & 255, 250u);
    }
    // Otherwise a look that does nothing to an already grey picture would pass.
    EXPECT_NE(plain, grey);
}

TEST(Sprites, ComeBackAfterTheGraphicsCardHasLostThem) {
    Screen::Open({.width = 64, .height = 64, .hidden = true});
    auto close = std::shared_ptr<void>(nullptr, [](void*) { Screen::Close(); });
    // Draws a whole frame afresh at each call, so the second one has to use textures made after
    // the renewal.
    auto picture = [] {
        Screen::Begin(Color(0, 0, 0, 1));
        Look white;
        white.cover.a = 0.5f;
        Draw::Picture(Sprites::Find("enemy-MossSnail"), white, mat4(1), {vec2(0), Screen::Size()});
        Screen::End();
        return Screen::Read().data;
    };
    auto before = picture();
    RenewGraphics();
    EXPECT_EQ(picture(), before);
    // Two blank screens would be equal as well, so the picture must have more than one colour.
    EXPECT_NE(before, std::vector<uint32_t>(before.size(), before[0]));
}

class LostGraphicsTest : public PlayerTest {
protected:
    // Draws again without running a frame of the app, so what differs between two calls comes from
    // the textures.
    static std::vector<uint32_t> Shown() {
        DrawFrame();
        return Screen::Read().data;
    }
    // Overwrites the whole texture with zeros, that is, with transparent pixels. The texture
    // object stays valid, as when only its contents are lost.
    static void Wipe(const Texture* texture) {
        int width = texture->width, height = texture->height;
        const_cast<Texture*>(texture)->UpdatePrepared(
            0, 0, {width, height, std::vector<uint32_t>(size_t(width) * size_t(height))});
    }
};

TEST_F(LostGraphicsTest, PicturesAndLettersComeAnew) {
    options.width = 200, options.height = 300;
    Start([] {
        auto& canvas = *Object::CreateRect("Canvas");
        canvas.Add<Canvas>();
        auto& foe = *Object::CreateRect("Foe", &canvas);
        foe.GetRect()->SetSize(vec2(700));
        foe.Add<Image>().sprite = SpriteRef("enemy-MossSnail");
        auto& name = *Object::CreateRect("Name", &canvas);
        name.GetRect()->SetSize({1000, 300});
        name.Add<Label>().text = "Moss Snail";
        return std::string();
    });
    App::RunFrame();
    auto before = Shown();
    EXPECT_NE(before, std::vector<uint32_t>(before.size(), before[0]));

    // Another scale may use another texture, so this asks for the one at the screen's own scale.
    Wipe(Sprites::Find("enemy-MossSnail")->At(Screen::PixelsPerUnit()).texture);
    auto withoutFoe = Shown();
    EXPECT_NE(withoutFoe, before);
    auto& font = Font::OfWeight(600);
    // The label's text has an M, so emptying the page with that letter must change the picture.
    Wipe(font.PictureOf(font.ShapeWord("M")[0].glyph, 20, 0).page);
    EXPECT_NE(Shown(), withoutFoe);

    SDL_Event lost{.type = SDL_RENDER_DEVICE_RESET};
    // This only queues the event; the next frame of the app takes it up and has to fill both wiped
    // textures again.
    SDL_PushEvent(&lost);
    App::RunFrame();
    EXPECT_EQ(Shown(), before);
}

TEST(Sprites, DontComeFromADamagedFile) {
    const auto sound = GameFiles::Read(BakedFolder() / "pictures");
    auto count = [](std::string_view file) {
        // Clamps the start, since substr throws beyond the end; a read past the end gives fewer
        // bytes or none.
        auto read = [&](size_t from, size_t bytes) { return file.substr(std::min(from, file.size()), bytes); };
        return picturefile::ReadEntries(read).size();
    };
    // Shows that the whole file can be read, or the zeros below would prove nothing.
    EXPECT_GT(count(sound), 1000u);
    // From nothing at all to just one byte missing: a cut file must give no entries, not those
    // that are still whole.
    for (size_t length : {size_t(0), size_t(9), size_t(1000), sound.size() - 1})
        EXPECT_EQ(count(std::string_view(sound).substr(0, length)), 0u) << length;
    for (size_t place : {0, 7, 8, 15, 16, 23, 24, 32, 5000}) {
        // A fresh copy each time, so that just one bit is wrong per round.
        auto damaged = sound;
        damaged[place] ^= 64;
        EXPECT_EQ(count(damaged), 0u) << place;
    }
}

TEST(Sprites, AreShownCoarselyUntilTheyHaveCome) {
    Screen::Open({.width = 64, .height = 64, .hidden = true});
    Sprites::timeForLoading = 0.005f;
    // The loading time is shared by the whole program, so it is put back even if the test stops
    // early.
    auto close = std::shared_ptr<void>(nullptr, [](void*) {
        Sprites::timeForLoading = {};
        Screen::Close();
    });
    auto* city = Sprites::Find("backdrop-city");
    auto pixelsWide = [&] {
        auto piece = city->At(1);
        return piece.uv.Size().x * float(piece.texture->width);
    };
    // Right after the lookup there is only a coarse picture.
    EXPECT_LT(pixelsWide(), 200);
    // Gives up after 1000 rounds, at least five seconds, so that a picture that never comes fails
    // instead of hanging.
    for (int i = 0; i < 1000 && pixelsWide() < 1000; i++) {
        Sprites::Step();
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
    }
    EXPECT_GE(pixelsWide(), 1440);

    Sprites::ReleaseUnused(); // keeps what is shown
    auto* before = city->At(1).texture;
    for (int i = 0; i < 40; i++) {
        Sprites::Step();
        // The texture in use must be neither dropped nor loaded anew while it is asked for.
        EXPECT_EQ(city->At(1).texture, before);
    }
}
