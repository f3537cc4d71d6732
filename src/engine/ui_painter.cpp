/*
 * Draws the interface: UpdateInterface has one lasting painter turn the shown canvases into
 * pictures and hands them on to be shown. For a canvas, Collect walks the tree of objects, passes
 * opacity, clipping and usability downwards, and lists the graphics that can be seen, with a
 * signature for their look. Paint cuts that list into parts and calls Draw where a part's
 * signature has changed. Draw turns images and labels into quads, which gather in shared lists of
 * vertices and corners until Use meets another texture or clip and Flush passes them to the
 * picture. Glyphs, discs and small sprites come out of one shared atlas, so its generation decides
 * whether finished pictures still hold.
 */
#include "engine/app.h"
#include "engine/drawing.h"
#include "engine/glyph_atlas.h"
#include "engine/text_layout.h"
#include "engine/ui_frame.h"

#include <span>

namespace engine {

using drawing::FlatBatch;
using drawing::FlatPicture;
using drawing::FlatVertex;

/// Turns canvases into triangles, some graphics at a time: those that have not changed since the last frame keep their
/// picture.
class InterfacePainter {
public:
    // The result follows the order of ShownCanvases, lowest first, so that later pictures lie over
    // earlier ones. Entries of canvases that are gone are dropped first, and their pictures and
    // sprites with them.
    std::vector<std::shared_ptr<const FlatPicture>> Paint() {
        std::vector<std::shared_ptr<const FlatPicture>> pictures;
        std::erase_if(kept, [](const Kept &one) { return !one.canvas; });
        int generation, tries = 0;
        // A pass may itself fill the atlas and change its generation, which makes texture
        // coordinates written earlier in that pass stale. The next pass counts the new generation
        // into the signatures and so draws those parts again. After three passes the last result
        // is taken as it is.
        do { // when the atlas overflows, everything in it has moved: once more from the start
            generation = atlas.Generation();
            pictures.clear();
            for (Canvas *canvas : ShownCanvases())
                Paint(*canvas, pictures);
        } while (generation != atlas.Generation() && ++tries < 3);
        return pictures;
    }

private:
    // An upright box in screen pixels. While `on` is false both corners stay zero, so two clips
    // that are off compare as equal in Use and do not split a batch.
    struct Clip {
        bool on = false;
        Vec2 low{0, 0}, high{0, 0};
    };
    // One visible graphic in drawing order. It points into the scene and into the layout that the
    // label keeps, so it is good just for the pass that collected it.
    struct Item {
        const Graphic *graphic;
        const TextLayout *text; // of a label
        UiFrame frame;
        Color tint;
        Clip clip;
        std::uint64_t signature;
    };
    struct Part {
        std::uint64_t signature = 0;
        std::shared_ptr<const FlatPicture> picture;
        std::vector<SpritePtr> sprites; // their addresses count in the signature, so they may not be used again
    };
    struct Kept {
        Ref<Canvas> canvas;
        std::vector<Part> parts;
    };
    /// A piece of a picture, upright in its rectangle's own units.
    struct Piece {
        Vec2 low, high;
        // Textures count from the upper left while the screen's y goes up, so textureLow.y is
        // usually the larger of the two heights.
        Vec2 textureLow, textureHigh; // of the lower left and the upper right corner
        Color below, above;
    };

    // Parts are cut by position in the list: 85 graphics give (85 + 39) / 40 = 3 parts of 40, 40
    // and 5. A graphic that appears or vanishes moves those after it, so the later parts are drawn
    // again too. A canvas with nothing to see has no parts and adds no picture.
    void Paint(Canvas &canvas, std::vector<std::shared_ptr<const FlatPicture>> &pictures) {
        constexpr std::size_t most = 40; // graphics in a part
        auto before = std::find_if(kept.begin(), kept.end(), [&](const Kept &one) { return one.canvas == &canvas; });
        if (before == kept.end()) before = kept.insert(kept.end(), {canvas, {}});
        items.clear();
        Collect(canvas.Object(), UiFrame::OfCanvas(canvas), Color(), Clip());
        before->parts.resize((items.size() + most - 1) / most);
        for (std::size_t i = 0; i < before->parts.size(); i++) {
            const std::span some = std::span(items).subspan(i * most, std::min(most, items.size() - i * most));
            Part &part = before->parts[i];
            signature = 0;
            // The generation is read before Draw. If the atlas overflows while this part is drawn,
            // the part keeps the old number in its signature and fails the comparison in the next
            // pass.
            Count(atlas.Generation());
            for (const Item &item : some)
                Count(item.signature);
            if (!part.picture || part.signature != signature) {
                part.signature = signature;
                Draw(some, part);
            }
            pictures.push_back(part.picture);
        }
    }

    void Draw(std::span<const Item> some, Part &part) {
        picture = std::make_shared<FlatPicture>();
        part.sprites.clear();
        for (const Item &item : some) {
            if (item.text)
                DrawLabel(static_cast<const Label &>(*item.graphic), item);
            else
                DrawImage(static_cast<const Image &>(*item.graphic), item, part.sprites);
        }
        // The last run has no following Use to push it out; without this its triangles would be
        // missing here and turn up in the next part.
        Flush();
        part.picture = std::move(picture);
    }

    // Finding what is seen

    template <class T> void Count(const T &value) {
        static_assert(std::is_trivially_copyable_v<T> && sizeof(T) % 4 == 0);
        std::array<std::uint32_t, sizeof(T) / 4> words;
        std::memcpy(words.data(), &value, sizeof(T));
        for (std::uint32_t word : words) {
            signature = (signature ^ word) * 0x9E3779B97F4A7C15ull;
            signature ^= signature >> 29;
        }
    }

    // Tint and clip are passed by value, so what an object changes holds for itself and what lies
    // below it, but not for its siblings. Coming back without going on to the children hides the
    // whole branch.
    void Collect(const SceneObject &object, const UiFrame &above, Color tint, Clip clip, bool usable = true) {
        if (!object.IsActive()) return;
        const UiParts parts(object);
        if (parts.canvas && !(parts.canvas->IsEnabled() && parts.canvas->drawn)) return;
        if (parts.canvas && !parts.canvas->clipped) clip = Clip();
        // Opacities multiply on the way down: a group of 0.5 within another of 0.5 shows its
        // content at 0.25.
        if (parts.group && parts.group->IsEnabled()) tint.a *= Clamp01(parts.group->opacity);
        // Carries the state of the groups alone. A control's own switch dims its branch through
        // the tint below, but does not make controls beneath it count as unusable.
        usable = usable && (!parts.group || parts.group->IsUsable());
        if (parts.control && parts.control->dims && !(usable && parts.control->usable)) tint.a *= 0.5f;
        if (tint.a <= 0) return;
        // The canvas at the root already has its frame from OfCanvas, so its rectangle is not
        // applied a second time. A canvas further down differs from the outermost one and is
        // placed like any other rectangle.
        const UiFrame frame = parts.rect && above.canvas != parts.canvas ? above.Below(*parts.rect, true) : above;
        if (parts.clipping && parts.clipping->IsEnabled()) {
            Vec2 low, high;
            frame.Bounds(low, high);
            // Nested clips are cut with each other, also for the graphics on the clipping object
            // itself. Boxes from 0 to 100 and from 150 to 200 give low 150 and high 100, which is
            // empty, and the branch is left out.
            clip = clip.on ? Clip{true, glm::max(low, clip.low), glm::min(high, clip.high)} : Clip{true, low, high};
            if (clip.low.x >= clip.high.x || clip.low.y >= clip.high.y) return;
        }
        if (parts.graphics == 1) {
            Collect(*parts.graphic, frame, tint, clip);
        } else if (parts.graphics > 1) {
            for (const auto &component : object.Components()) {
                UiRole role = component->Role();
                if (role == UiRole::Image || role == UiRole::Label)
                    Collect(static_cast<const Graphic &>(*component), frame, tint, clip);
            }
        }
        // Children follow their parent's graphics in the list and are therefore drawn over them,
        // later siblings over earlier ones.
        for (const SceneObject *child : object.Children())
            Collect(*child, frame, tint, clip, usable);
    }

    void Collect(const Graphic &graphic, const UiFrame &frame, Color tint, const Clip &clip) {
        if (!graphic.IsEnabled()) return;
        const bool isLabel = graphic.Role() == UiRole::Label;
        tint = tint * graphic.tint;
        if (tint.a * graphic.color.a <= 0) return;

        const TextLayout *text = nullptr;
        const Label *label = nullptr;
        if (isLabel) {
            label = static_cast<const Label *>(&graphic);
            if (label->text.empty()) return;
            // The layout is stored in the label's own `shown`, which keeps `text` alive until the
            // items have been drawn. The height is passed just for a label that shrinks to its
            // rectangle.
            text = &label->SetInLines(frame.size.x, label->fits ? frame.size.y : -1, label->wraps, label->shown);
        }
        // Texts may be larger than their rectangle, shadows reach beyond it
        Vec2 low, high;
        frame.Bounds(low, high);
        // How far the drawing may stick out, in units, then turned into pixels with the longer
        // axis. A shadow reaches 1.35 times its size at the bottom, by its own reach and its drop,
        // so twice is enough.
        float beyond = isLabel ? std::max(text->width, text->height) : static_cast<const Image &>(graphic).shadow * 2;
        beyond *= std::max(glm::length(frame.right), glm::length(frame.up));
        Vec2 seenLow = clip.on ? clip.low : Vec2(0),
             seenHigh = clip.on ? clip.high : Vec2(App::ScreenWidth(), App::ScreenHeight());
        if (high.x + beyond < seenLow.x || high.y + beyond < seenLow.y || low.x - beyond > seenHigh.x ||
            low.y - beyond > seenHigh.y)
            return;

        // The member serves twice: here for a single graphic, and later in Paint for a whole part.
        // That works because Collect has finished before the parts are counted.
        signature = 0;
        Count(std::array{frame.pivotPlace, frame.right, frame.up, frame.size, frame.pivot});
        Count(tint);
        Count(graphic.color);
        if (clip.on) Count(std::array{clip.low, clip.high});
        if (label) {
            // Size, font, wrapping and the like are not counted one by one; they reach the
            // signature through the layout's serial. What DrawLabel reads from the label itself
            // has to be counted here.
            Count(text->serial);
            Count(label->outline);
            Count(label->ground);
            Count(static_cast<int>(label->upright));
        } else {
            const auto &image = static_cast<const Image &>(graphic);
            Count(image.sprite.get());
            if (image.sprite && image.sprite->texture) Count(image.sprite->texture->Version()); // it may be a copy
            Count(std::array{image.fill, image.corner, image.edge, image.shadow, image.ring});
            // Packs three settings without overlap: Radial is 3, so with fillFromEnd and without
            // keepAspect this gives 12 + 2 + 0 = 14. A new field that changes how an image is
            // drawn must be counted too, or its old picture stays.
            Count(static_cast<int>(image.filling) * 4 + image.fillFromEnd * 2 + image.keepAspect);
        }
        items.push_back({&graphic, text, frame, tint, clip, signature});
    }

    // Triangles

    static Color Clamped(Color c) { return {Clamp01(c.r), Clamp01(c.g), Clamp01(c.b), Clamp01(c.a)}; }

    // Must be called before vertices are added for a texture and clip. As long as both stay the
    // same, the quads share one batch.
    void Use(const std::shared_ptr<Texture> &texture, const Clip &clip) {
        if (texture == run.texture && clip.on == run.clipped && clip.low == run.clipLow && clip.high == run.clipHigh)
            return;
        // Has to come before the fields are set: Flush still needs the old run for its batch, and
        // empties it afterwards.
        Flush();
        run.texture = texture;
        run.clipped = clip.on;
        run.clipLow = clip.low;
        run.clipHigh = clip.high;
    }

    void Flush() {
        if (!corners.empty()) {
            picture->Add(vertices.data(), static_cast<int>(vertices.size()), corners.data(),
                static_cast<int>(corners.size()), run.texture, run);
        }
        vertices.clear();
        corners.clear();
        run = {};
    }

    void Quad(Vec2 lowLeft, Vec2 across, Vec2 upwards, Vec2 textureLow, Vec2 textureHigh, Color below, Color above) {
        // Corners count from the start of the current batch, since Flush empties the vertices. The
        // four points go lower left, lower right, upper right, upper left, and make the triangles
        // 0-1-2 and 0-2-3.
        auto first = static_cast<std::uint32_t>(vertices.size());
        vertices.push_back({lowLeft, textureLow, below});
        vertices.push_back({lowLeft + across, {textureHigh.x, textureLow.y}, below});
        vertices.push_back({lowLeft + across + upwards, textureHigh, above});
        vertices.push_back({lowLeft + upwards, {textureLow.x, textureHigh.y}, above});
        for (std::uint32_t corner : {0, 1, 2, 0, 2, 3})
            corners.push_back(first + corner);
    }

    // Images

    void DrawImage(const Image &image, const Item &item, std::vector<SpritePtr> &sprites) {
        const UiFrame &frame = item.frame;
        Vec2 low = frame.Low(), high = low + frame.size;
        Color color = Clamped(image.color * item.tint);
        if (image.sprite) {
            // Comes before the test for a texture because the address of a sprite without one is
            // in the signature as well.
            sprites.push_back(image.sprite);
            if (!image.sprite->texture) return;
            const Sprite sprite = Gathered(*image.sprite, frame, frame.size);
            Use(sprite.texture, item.clip);
            pieces.clear();
            AddSprite(sprite, low, high, image.keepAspect, color);
            DrawPieces(image, frame, low, high);
            return;
        }
        Use(atlas.Picture(), item.clip);
        const float scale = std::max(glm::length(frame.up), 1e-3f);
        // Round corners can't be larger than half of the shorter side: 30 on a rectangle of 400 by
        // 40 becomes 20.
        const float corner = std::min({image.corner, frame.size.x / 2, frame.size.y / 2});
        if (image.shadow > 0) {
            pieces.clear();
            Color dark = colors::Black.WithAlpha(color.a * 0.35f);
            Vec2 reach(image.shadow), drop(0, -image.shadow * 0.35f);
            AddRound(low - reach + drop, high + reach + drop, corner + image.shadow, image.shadow * 1.6f, 0, scale,
                dark, dark);
            // The wider bounds matter for `filling`, which cuts relative to them; with the image's
            // own bounds the shadow would be cut off at its border.
            DrawPieces(image, frame, low - reach * 2.0f, high + reach * 2.0f);
        }
        pieces.clear();
        if (image.edge > 0) {
            Color rim = Clamped({color.r * 0.62f, color.g * 0.62f, color.b * 0.66f, color.a});
            // The rim and the face are two overlapping shapes, each lower by `edge`. At height 50
            // and edge 4 the rim covers 0 to 46 and the face 4 to 50, so a strip of 4 units of rim
            // shows below. `ring` plays no part here.
            AddRound(low, high - Vec2(0, image.edge), corner, 0, 0, scale, rim, rim);
            Color bright = Lerp(color, colors::White.WithAlpha(color.a), 0.12f);
            AddRound(low + Vec2(0, image.edge), high, corner, 0, 0, scale, color, bright);
        } else {
            AddRound(low, high, corner, 0, image.ring, scale, color, color);
        }
        DrawPieces(image, frame, low, high);
    }

    // True when the frame is neither turned nor scaled apart from its canvas, to a thousandth.
    // Then a copy of exactly the shown size is worth its room in the atlas.
    static bool Rests(const UiFrame &frame) {
        const float height = glm::length(frame.up);
        return frame.IsUpright() && std::abs(height - frame.canvas->Scale()) < 1e-3f * height;
    }
    /// What grows or turns is drawn from the form in which it will rest, scaled, or from one of few others: each costs
    /// room and time.
    static float SharedSize(float wanted, float resting) {
        float size = std::max(resting, 0.01f);
        while (size / 2 > wanted)
            size /= 2;
        while (size * 1.1f < wanted)
            size *= 1.25f;
        return size;
    }

    /// The same picture out of the atlas, if it is small: what lies in one texture is drawn by one call.
    Sprite Gathered(const Sprite &sprite, const UiFrame &frame, Vec2 shown) {
        constexpr float largest = 200; // pixels
        const Vec2 whole = glm::abs(sprite.high - sprite.low) * Vec2(sprite.texture->Width(), sprite.texture->Height());
        // Mirrored or empty sections and those under a pixel are drawn from their own texture.
        if (sprite.high.x <= sprite.low.x || sprite.high.y <= sprite.low.y || whole.x < 1 || whole.y < 1) return sprite;
        float scale = 1;
        // A sprite with borders is copied at full size, because AddSprite reads its borders in
        // texture pixels. Others shrink to what is shown: 256 pixels on 64 units at 1.5 pixels
        // each need 96, a scale of 0.375. They are never enlarged, as that would cost room without
        // adding detail.
        if (sprite.border == Vec4(0)) {
            scale = std::max(shown.x * glm::length(frame.right) / whole.x, shown.y * glm::length(frame.up) / whole.y);
            if (!Rests(frame)) {
                const Vec2 resting = shown * frame.canvas->Scale() / whole;
                scale = SharedSize(scale, std::max(resting.x, resting.y));
            }
            scale = std::min(scale, 1.0f);
        }
        const Vec2 size = glm::max(glm::round(whole * scale), Vec2(1));
        if (size.x > largest || size.y > largest) return sprite;
        const GlyphAtlas::Place *place =
            atlas.Copy(sprite.texture, sprite.low, sprite.high, static_cast<int>(size.x), static_cast<int>(size.y));
        return place ? Sprite{atlas.Picture(), place->low, place->high, sprite.border, sprite.pixelsPerUnit} : sprite;
    }

    /// The nine parts of a sprite with borders, or the one of another.
    void AddSprite(const Sprite &sprite, Vec2 low, Vec2 high, bool keepAspect, Color color) {
        Vec2 texture(sprite.texture->Width(), sprite.texture->Height());
        Vec2 size = high - low, share = sprite.high - sprite.low;
        Vec2 shape = glm::abs(share) * texture;
        if (keepAspect && shape.x > 0 && shape.y > 0) {
            Vec2 fitted = shape * std::min(size.x / shape.x, size.y / shape.y);
            low += (size - fitted) * 0.5f;
            high = low + fitted;
            size = fitted;
        }
        const Vec4 border = sprite.border; // left, bottom, right, top
        if (border == Vec4(0)) {
            pieces.push_back({low, high, {sprite.low.x, sprite.high.y}, {sprite.high.x, sprite.low.y}, color, color});
            return;
        }
        float unit = 1 / std::max(sprite.pixelsPerUnit, 1e-3f);
        // Borders that are too wide for the rectangle shrink together: 20 and 20 units in a width
        // of 30 give a factor of 0.75, so 15 each. The middle column then has no width and AddNine
        // skips it.
        float across = std::min(1.0f, size.x / std::max((border.x + border.z) * unit, 1e-3f));
        float upwards = std::min(1.0f, size.y / std::max((border.y + border.w) * unit, 1e-3f));
        std::array<float, 4> x{low.x, low.x + border.x * unit * across, high.x - border.z * unit * across, high.x};
        std::array<float, 4> y{low.y, low.y + border.y * unit * upwards, high.y - border.w * unit * upwards, high.y};
        std::array<float, 4> u{
            sprite.low.x, sprite.low.x + border.x / texture.x, sprite.high.x - border.z / texture.x, sprite.high.x};
        std::array<float, 4> v{
            sprite.high.y, sprite.high.y - border.y / texture.y, sprite.low.y + border.w / texture.y, sprite.low.y};
        AddNine(x, y, u, v, color, color, true);
    }

    /// A rectangle with round corners, out of the quarters of a disc.
    void AddRound(Vec2 low, Vec2 high, float corner, float soft, float ring, float scale, Color below, Color above) {
        // Corners under half a pixel can't be seen, so one quad on the atlas's white spot does.
        if (corner * scale < 0.5f && ring <= 0) {
            Vec2 white = atlas.White();
            pieces.push_back({low, high, white, white, below, above});
            return;
        }
        // Whatever grows would want another disc in each frame: large ones come in steps, and are drawn a little
        // smaller
        constexpr float exactUpTo = 32, step = 16, largest = 128; // pixels
        const float wanted = std::max(corner * scale, 1.0f);
        // Up to 32 pixels the disc has the rounded size itself. Beyond, 40 becomes 48 with a zoom
        // of 1.2, and 200 stays at 128 with 0.64. Softness and ring are measured in the disc's
        // pixels, hence the same zoom there.
        int radius = static_cast<int>(
            wanted <= exactUpTo ? std::lround(wanted) : std::min(std::ceil(wanted / step) * step, largest));
        const float zoom = wanted <= exactUpTo ? 1 : static_cast<float>(radius) / wanted;
        int fading = static_cast<int>(std::lround(soft * scale * zoom));
        int hole = 0;
        if (ring > 0) {
            // A ring may be thicker than the corner is round, so the disc grows until a hole
            // remains: a ring of 2 pixels without round corners gives radius 3 and hole 1.
            radius = std::max(radius, static_cast<int>(std::ceil(ring * scale * zoom)) + 1);
            hole = std::max(1, radius - std::max(1, static_cast<int>(std::lround(ring * scale * zoom))));
        }
        const GlyphAtlas::Place &disc = atlas.Disc(radius, fading, hole);
        // Back to units: 48 / 1.2 is again the wanted 40 pixels, so the step of the disc does not
        // alter the shape.
        corner = std::min({static_cast<float>(radius) / (scale * zoom), (high.x - low.x) / 2, (high.y - low.y) / 2});
        Vec2 middle = (disc.low + disc.high) * 0.5f;
        // Both inner texture coordinates are the disc's middle, so the bands between the corners
        // stretch a single line of it.
        AddNine({low.x, low.x + corner, high.x - corner, high.x}, {low.y, low.y + corner, high.y - corner, high.y},
            {disc.low.x, middle.x, middle.x, disc.high.x}, {disc.high.y, middle.y, middle.y, disc.low.y}, below, above,
            ring <= 0);
    }

    void AddNine(const std::array<float, 4> &x, const std::array<float, 4> &y, const std::array<float, 4> &u,
        const std::array<float, 4> &v, Color below, Color above, bool filled) {
        const float height = std::max(y[3] - y[0], 1e-6f);
        // Colours are taken from the height within the whole shape, so that the gradient runs on
        // from row to row without a seam.
        for (std::size_t row = 0; row < 3; row++) {
            Color low = Lerp(below, above, (y[row] - y[0]) / height),
                  high = Lerp(below, above, (y[row + 1] - y[0]) / height);
            for (std::size_t column = 0; column < 3; column++) {
                // A ring's middle lies in the hole and would show nothing.
                if (!filled && row == 1 && column == 1) continue;
                if (x[column + 1] <= x[column] || y[row + 1] <= y[row]) continue;
                pieces.push_back({{x[column], y[row]}, {x[column + 1], y[row + 1]}, {u[column], v[row]},
                    {u[column + 1], v[row + 1]}, low, high});
            }
        }
    }

    void DrawPieces(const Image &image, const UiFrame &frame, Vec2 low, Vec2 high) {
        const float fill = Clamp01(image.fill);
        if (image.filling == Image::Filling::Radial && fill < 1) {
            for (const Piece &piece : pieces)
                DrawSector(piece, frame, (low + high) * 0.5f, fill, image.fillFromEnd);
            return;
        }
        // The limits belong to the whole image, so its nine parts are cut at one common line. From
        // -50 to 50, a fill of 0.25 shows up to -25, or from 25 on when it fills from the end.
        Vec2 from = low, to = high;
        if (image.filling == Image::Filling::Horizontal)
            (image.fillFromEnd ? from.x : to.x) =
                image.fillFromEnd ? high.x - (high.x - low.x) * fill : low.x + (high.x - low.x) * fill;
        if (image.filling == Image::Filling::Vertical)
            (image.fillFromEnd ? from.y : to.y) =
                image.fillFromEnd ? high.y - (high.y - low.y) * fill : low.y + (high.y - low.y) * fill;
        for (Piece piece : pieces) {
            Vec2 size = piece.high - piece.low, texture = piece.textureHigh - piece.textureLow;
            Vec2 cutLow = glm::max(piece.low, from), cutHigh = glm::min(piece.high, to);
            if (cutLow.x >= cutHigh.x || cutLow.y >= cutHigh.y) continue;
            // The texture is cut by the same share as the place: a piece from 0 to 40 with texture
            // 0.2 to 0.6, cut at 10, starts at 0.3. Pieces without size were skipped above, so
            // this never divides by zero.
            Vec2 textureLow = piece.textureLow + texture * (cutLow - piece.low) / size;
            Vec2 textureHigh = piece.textureLow + texture * (cutHigh - piece.low) / size;
            Quad(frame.ToScreen(cutLow), frame.right * (cutHigh.x - cutLow.x), frame.up * (cutHigh.y - cutLow.y),
                textureLow, textureHigh, piece.below, piece.above);
        }
    }

    /// The part of a piece that a clock's hand has passed since twelve.
    void DrawSector(const Piece &piece, const UiFrame &frame, Vec2 middle, float fill, bool backwards) {
        using Shape = std::vector<FlatVertex>;
        const Shape whole = {{piece.low, piece.textureLow, piece.below},
            {{piece.high.x, piece.low.y}, {piece.textureHigh.x, piece.textureLow.y}, piece.below},
            {piece.high, piece.textureHigh, piece.above},
            {{piece.low.x, piece.high.y}, {piece.textureLow.x, piece.textureHigh.y}, piece.above}};
        auto cut = [&](const Shape &shape, Vec2 inwards) { // keeps what lies on that side of the middle
            Shape kept;
            for (std::size_t i = 0; i < shape.size(); i++) {
                const FlatVertex &a = shape[i], &b = shape[(i + 1) % shape.size()];
                float before = glm::dot(a.place - middle, inwards), after = glm::dot(b.place - middle, inwards);
                if (before >= 0) kept.push_back(a);
                // Both ends on one side: the edge does not cross the line. Otherwise the signs
                // differ, the divisor below can't be zero, and distances of 3 and -1 put the new
                // corner at 0.75 of the edge.
                if ((before < 0) == (after < 0)) continue;
                float t = before / (before - after);
                kept.push_back(
                    {glm::mix(a.place, b.place, t), glm::mix(a.texture, b.texture, t), Lerp(a.color, b.color, t)});
            }
            return kept;
        };
        auto draw = [&](const Shape &shape) {
            auto first = static_cast<std::uint32_t>(vertices.size());
            for (FlatVertex vertex : shape) {
                vertex.place = frame.ToScreen(vertex.place);
                vertices.push_back(vertex);
            }
            // A fan from the first corner is enough because cutting a rectangle by straight lines
            // leaves it convex. Fewer than three corners give no triangle.
            for (std::uint32_t i = 2; i < shape.size(); i++)
                corners.insert(corners.end(), {first, first + i - 1, first + i});
        };
        const float side = backwards ? -1.0f : 1.0f;
        const float angle = fill * 2 * Pi;
        const Vec2 hand(side * std::cos(angle), -std::sin(angle)); // square to the hand, towards where it is going
        // More than half a turn is not convex and can't be had from one cut, so each half is cut
        // by itself. At 0.25 the upper right quarter remains; at 0.75 the whole right half and the
        // lower left quarter.
        const Shape firstHalf = cut(whole, {side, 0}), secondHalf = cut(whole, {-side, 0});
        if (fill <= 0.5f) {
            draw(cut(firstHalf, -hand));
        } else {
            draw(firstHalf);
            draw(cut(secondHalf, -hand));
        }
    }

    // Labels

    void DrawLabel(const Label &label, const Item &item) {
        const UiFrame &frame = item.frame;
        const TextLayout &text = *item.text;
        // Negative when the text is higher than its rectangle; in the middle it then sticks out
        // equally above and below.
        const float room = frame.size.y - text.height;
        const float above = label.upright == Label::Upright::Top      ? 0
                            : label.upright == Label::Upright::Middle ? room / 2
                                                                      : room;
        const Vec2 corner = frame.Low() + Vec2(0, frame.size.y - above);
        const Color color = label.color * item.tint;

        Use(atlas.Picture(), item.clip);
        // Outlines of the whole text come first, so that none covers the glyph beside it.
        if (label.outline.a > 0) {
            Color around = Clamped(label.outline.WithAlpha(label.outline.a * label.color.a * item.tint.a));
            for (const TextLayout::Mark &mark : text.marks)
                if (mark.glyph) DrawGlyph(mark, frame, corner, around, true);
        }
        auto colorOf = [&](const auto &part) {
            // A part with its own colour still fades with the label. `color.a` already holds the
            // tint's opacity, so the tint is applied with alpha 1, or it would count twice.
            const Color own =
                part.colored ? part.color.WithAlpha(part.color.a * color.a) * item.tint.WithAlpha(1) : color;
            return Clamped(label.ground.a > 0 ? Legible(own, label.ground) : own);
        };
        for (const TextLayout::Mark &mark : text.marks)
            if (mark.glyph) DrawGlyph(mark, frame, corner, colorOf(mark), false);
        for (const TextLayout::Bar &bar : text.bars) {
            Color drawn = colorOf(bar);
            Quad(frame.ToScreen(corner + bar.low), frame.right * bar.size.x, frame.up * bar.size.y, atlas.White(),
                atlas.White(), drawn, drawn);
        }
        // Sprites come after glyphs and bars, since one with its own texture starts another batch;
        // in between, the text would be split.
        for (const TextLayout::Mark &mark : text.marks) {
            if (!mark.sprite || !mark.sprite->texture) continue;
            const Sprite sprite = Gathered(*mark.sprite, frame, mark.spriteSize);
            Use(sprite.texture, item.clip);
            float capitals = mark.face ? mark.face->capitals : 0.72f;
            // Centred in its advance and on the height of the capitals: at size 20 with capitals
            // of 0.7, a sprite 24 high starts 5 below the mark's y.
            Vec2 low = corner + Vec2(mark.x + (mark.advance - mark.spriteSize.x) / 2,
                                    mark.y + (capitals * mark.size - mark.spriteSize.y) / 2);
            const Color tint = mark.color.WithAlpha(mark.color.a * color.a),
                        drawn = Clamped(label.ground.a > 0 ? Legible(tint, label.ground) : tint);
            Quad(frame.ToScreen(low), frame.right * mark.spriteSize.x, frame.up * mark.spriteSize.y,
                {sprite.low.x, sprite.high.y}, {sprite.high.x, sprite.low.y}, drawn, drawn);
        }
    }

    void DrawGlyph(const TextLayout::Mark &mark, const UiFrame &frame, Vec2 corner, Color color, bool outline) {
        constexpr float largest = 160;
        const float height = glm::length(frame.up), width = glm::length(frame.right);
        float wanted = mark.size * height;
        if (wanted < 1 || width <= 0) return;
        const bool resting = Rests(frame) && wanted <= largest; // then it is drawn from glyphs of just its size
        // Sizes are rounded to quarters of a pixel, so nearly equal ones share their glyphs in the
        // atlas: 17.1 becomes 17.
        const float pixels =
            std::round(
                (resting ? wanted : std::min(SharedSize(wanted, mark.size * frame.canvas->Scale()), largest)) * 4) /
            4;
        Vec2 pen = frame.ToScreen(corner + Vec2(mark.x, mark.y));
        float shift = 0;
        // Resting text is set on whole pixels to stay sharp, with four steps sideways for even
        // spacing: x = 10.6 becomes 10 with a shift of 0.5. Moving text is not snapped, or it
        // would jump.
        if (resting) {
            pen.y = std::round(pen.y);
            float quarters = std::floor((pen.x - std::floor(pen.x)) * 4);
            pen.x = std::floor(pen.x);
            shift = quarters / 4;
        }
        const GlyphAtlas::Place &place =
            atlas.Glyph(*mark.face, mark.glyph, pixels, shift, outline ? std::max(1.0f, pixels * 0.075f) : 0);
        if (place.size.x <= 0) return;
        const float zoom = resting ? 1 : wanted / pixels;
        // Glyphs are made for the height alone; the ratio of width to height stretches them when
        // the frame is scaled unevenly.
        const Vec2 across = frame.right / width * zoom * (width / height), upwards = frame.up / height * zoom;
        Vec2 low = pen + across * place.offset.x + upwards * (place.offset.y - place.size.y);
        Quad(low, across * place.size.x, upwards * place.size.y, {place.low.x, place.high.y},
            {place.high.x, place.low.y}, color, color);
    }

    GlyphAtlas &atlas = GlyphAtlas::Get();
    std::vector<Kept> kept;
    std::vector<Item> items;
    std::uint64_t signature = 0;

    std::shared_ptr<FlatPicture> picture;
    std::vector<FlatVertex> vertices;
    std::vector<std::uint32_t> corners;
    FlatBatch run;
    std::vector<Piece> pieces;
};

void phase::UpdateInterface() {
    if (!drawing::Window()) return;
    // Made at the first call with a window and never destroyed, so the kept parts last from frame
    // to frame.
    static auto &painter = *new InterfacePainter;
    drawing::ShowFlat(painter.Paint());
}

}
