/*
 * Runs a picture's steps like a small program and collects the layers they make. Draw sets up one
 * Run, whose Steps hands each step to Do, and Do picks an action or, failing that, a part of the
 * script. Actions read their values as formulas through Number and may run the body of their step
 * in turn. Shift, scale, sheet, placement and model are changed for such a body and put back
 * behind it. Flat things paint at once into Sheet(), while solid ones gather in the model until
 * their `solid` block ends.
 */
#include "tools/packer/sketch/artist.h"

#include <algorithm>
#include <cmath>
#include <functional>
#include <optional>
#include <utility>

#include "tools/packer/sketch/expression.h"
#include "tools/packer/sketch/flat.h"
#include "tools/packer/sketch/palette.h"
#include "tools/packer/sketch/solid.h"

namespace heron {

namespace {

// This is 2 to the power of 33, above the largest colour, 0xFFFFFFFF. One double can thus carry
// either kind through a formula: material 2 of the list is FirstMaterial + 2, and a double still
// holds such numbers exactly.
constexpr double FirstMaterial = 8589934592.0;  // numbers below are colours, as 0xAARRGGBB

// Opaque red becomes 0xFFFF0000, which is 4294901760. The parts are widened to unsigned before the
// shift, so an alpha above 127 does not make the number negative.
double ToNumber(Color8 c) {
    return static_cast<double>((uint32_t{c.a} << 24) | (uint32_t{c.r} << 16) |
                               (uint32_t{c.g} << 8) | c.b);
}

// The inverse of ToNumber. The number 0 gives alpha 0, which is why `none` can be 0.
Color8 ToColor(double number) {
    const auto bits = static_cast<uint32_t>(number);
    return {static_cast<uint8_t>(bits >> 16), static_cast<uint8_t>(bits >> 8),
            static_cast<uint8_t>(bits), static_cast<uint8_t>(bits >> 24)};
}

// The same number for the same seed, from 0 to below 1, without any pattern to be seen.
double Scatter(double seed) {
    // Seeds count in steps of 1/64, so 0 and 0.01 give the same result. The way through int64_t
    // lets negative seeds wrap around, and the added 1 keeps seed 0 from staying 0 through all the
    // multiplications.
    auto z = static_cast<uint64_t>(static_cast<int64_t>(seed * 64)) * 0x9E3779B97F4A7C15ULL + 1;
    z = (z ^ (z >> 30)) * 0xBF58476D1CE4E5B9ULL;
    z = (z ^ (z >> 27)) * 0x94D049BB133111EBULL;
    // The shift leaves 24 bits, and 16777216 is 2 to the power of 24, so the result stays below 1.
    return static_cast<double>((z ^ (z >> 31)) >> 40) / 16777216.0;
}

// One run through a picture's lines.
class Run {
  public:
    // The numbers of the wish become the outermost scope. Both functions hold `this`, so a Run
    // must stay where it was made: a copy would ask the first one for its names.
    Run(const ArtScript& known, const Artist::Wish& wish)
        : script(known), frame(wish.box), texts(wish.texts), scopes{wish.numbers} {
        names.value = [this](std::string_view name) { return Value(name); };
        names.call = [this](std::string_view name, std::span<const double> arguments) {
            return Call(name, arguments);
        };
    }

    void Steps(const std::vector<ArtStep>& steps) {
        for (const ArtStep& next : steps) {
            Do(next);
        }
    }

    std::vector<Layer> layers;

  private:
    using Action = void (Run::*)();

    // Actions come back here through Steps, so the step and words of the outer step are kept and
    // put back; an action can go on reading its values after its body has run. An exception skips
    // this, but it also ends the whole run.
    void Do(const ArtStep& next) {
        const ArtStep* before = step;
        const std::vector<std::string> wordsBefore = std::move(words);
        step = &next;
        // Texts are filled into a copy, since the script is shared and another wish may bring
        // other texts.
        words = next.words;
        for (std::string& word : words) {
            FillTexts(word);
        }
        try {
            const auto& actions = Actions();
            const auto action = actions.find(words[0]);
            if (action != actions.end()) {
                (this->*action->second)();
            } else {
                CallPart();
            }
        } catch (const ArtError&) {
            // This one already names the innermost place; wrapping it again at each outer step
            // would put the outer places in front.
            throw;
        } catch (const std::exception& error) {
            // Faults from formulas, missing words or lookups know no place, so they get that of
            // the step at hand.
            throw ArtError(next.place + ": " + error.what());
        }
        step = before;
        words = wordsBefore;
    }

    // A name runs as far as there are letters: with `kind` standing for oak, `$kind2` becomes
    // oak2. The search goes on behind the inserted text, so a `$` inside that text is not filled
    // in again.
    void FillTexts(std::string& word) const {
        for (size_t at = word.find('$'); at != std::string::npos; at = word.find('$', at)) {
            size_t end = at + 1;
            while (end < word.size() && std::isalpha(static_cast<unsigned char>(word[end]))) {
                end++;
            }
            const auto text = texts.find(word.substr(at + 1, end - at - 1));
            if (text == texts.end()) {
                throw ArtError(step->place + ": nothing stands for '" + word.substr(at) + "'");
            }
            word.replace(at, end - at, text->second);
            at += text->second.size();
        }
    }

    // Formulas

    double Value(std::string_view name) {
        // Inner scopes come first, so a part also sees the numbers of its callers. Numbers come
        // before the palette and hide a colour or material of the same name.
        for (auto scope = scopes.rbegin(); scope != scopes.rend(); ++scope) {
            const auto found = scope->find(name);
            if (found != scope->end()) {
                return found->second;
            }
        }
        if (name == "none") {
            return 0;
        }
        if (const auto color = FindColor(name)) {
            return ToNumber(*color);
        }
        if (const auto material = FindMaterial(name)) {
            return AddMaterial(*material);
        }
        throw std::invalid_argument("nothing is called '" + std::string(name) + "'");
    }

    // Each use of a material appends an entry, even the same one twice. Entries are not removed
    // during a run, so a number kept by `set` stays valid.
    double AddMaterial(const Material& material) {
        materials.push_back(material);
        return FirstMaterial + static_cast<double>(materials.size() - 1);
    }

    double Call(std::string_view name, std::span<const double> a) {
        constexpr double Degrees = 3.14159265358979323846 / 180;
        const size_t count = a.size();
        // The first value is a position among the rest: pick(1, a, b, c) gives b. Positions beyond
        // the ends are held there, so 5 gives c and -1 gives a.
        if (name == "pick" && count >= 2) {
            const auto last = static_cast<double>(count - 2);
            return a[1 + static_cast<size_t>(std::clamp(a[0], 0.0, last))];
        }
        if (name == "rgb" && count == 3) {
            return ToNumber({static_cast<uint8_t>(a[0]), static_cast<uint8_t>(a[1]),
                             static_cast<uint8_t>(a[2]), 255});
        }
        if (name == "thin" && count == 2) {  // a colour with less opacity, 0 to 255
            Color8 color = ToColor(a[0]);
            color.a = static_cast<uint8_t>(a[1]);
            return ToNumber(color);
        }
        if (name == "paint" && count == 4) {  // a material of one's own: light, middle, dark, edge
            return AddMaterial({ToColor(a[0]), ToColor(a[1]), ToColor(a[2]), ToColor(a[3])});
        }
        if (name == "tone" && count == 2) {  // of a material: 0 edge, 1 dark, 2 middle, 3 light
            const Material& material = materials.at(static_cast<size_t>(a[0] - FirstMaterial));
            // Limits instead of equality let values in between count too: 1.5 is dark, and 3 or
            // more is light.
            return ToNumber(a[1] < 1   ? material.outline
                            : a[1] < 2 ? material.dark
                            : a[1] < 3 ? material.middle
                                       : material.light);
        }
        if (count == 2 && (name == "min" || name == "max")) {
            return name == "min" ? std::min(a[0], a[1]) : std::max(a[0], a[1]);
        }
        if (count == 1) {
            if (name == "floor") {
                return std::floor(a[0]);
            }
            if (name == "abs") {
                return std::abs(a[0]);
            }
            if (name == "sin") {
                return std::sin(a[0] * Degrees);
            }
            if (name == "cos") {
                return std::cos(a[0] * Degrees);
            }
            if (name == "scatter") {
                return Scatter(a[0]);
            }
        }
        throw std::invalid_argument("no function '" + std::string(name) + "' takes " +
                                    std::to_string(count) + " values");
    }

    // The word is evaluated anew at each call, against the scopes of that moment.
    double Number(size_t word) {
        if (word >= words.size()) {
            throw std::invalid_argument("'" + words[0] + "' needs more values");
        }
        return Evaluate(words[word], names);
    }
    double Number(size_t word, double otherwise) {
        return word < words.size() ? Number(word) : otherwise;
    }
    // Rounds down below zero as well: -0.5 becomes -1, where a cast alone would give 0.
    int Whole(size_t word) { return static_cast<int>(std::floor(Number(word))); }
    Color8 Color(size_t word) { return ToColor(Number(word)); }

    // Flow

    void If() { Steps(Number(1) != 0 ? step->body : step->otherwise); }

    // Both ends are included, so from 0 to 3 makes four rounds, and a first value above the last
    // makes none. The last value is read once, before the loop. The count is kept in `i`, so a
    // `set` of the same name inside the body does not change the number of rounds.
    void Repeat() {
        const std::string name = words.at(1);
        const double last = Number(3);
        for (double i = Number(2); i <= last; i++) {
            // Looked up again in each round, because a part called in the body can make `scopes`
            // move its elements.
            scopes.back()[name] = i;
            Steps(step->body);
        }
    }

    // Writes to the innermost scope only. A part that sets a name of its caller gets one of its
    // own, gone when the part ends; blocks such as `at` or `group` open no scope.
    void Set() { scopes.back()[words.at(1)] = Number(2); }

    void CallPart() {
        const auto part = script.parts.find(words[0]);
        if (part == script.parts.end()) {
            throw std::invalid_argument("nothing to do is called '" + words[0] + "'");
        }
        const std::vector<std::string>& head = part->second.words;
        // The head has one word more than the call: `part tree x y` is called as `tree 3 4`, so
        // word i of the call belongs to head word i + 1.
        if (words.size() != head.size() - 1) {
            throw std::invalid_argument("'" + words[0] + "' takes " +
                                        std::to_string(head.size() - 2) + " values");
        }
        // The outermost scope is one of these, so parts can be nested 40 deep. The limit turns
        // endless recursion into a message before the stack runs out.
        if (scopes.size() > 40) {
            throw std::invalid_argument("'" + words[0] + "' calls itself without an end");
        }
        // Filled before it is pushed, so the values are still worked out with the caller's names,
        // even where a parameter has the same name.
        std::map<std::string, double, std::less<>> scope;
        for (size_t i = 1; i < words.size(); i++) {
            scope[head[i + 1]] = Number(i);
        }
        scopes.push_back(std::move(scope));
        Steps(part->second.body);
        scopes.pop_back();
    }

    // Layers

    Layer& AddLayer(Layer::Kind kind, const Box& box) {
        // The values follow the order of the fields in Layer; 255 is the opacity. The reference
        // holds only until the next layer is added.
        layers.push_back({kind, box, {}, 0, 0, 255, 0, 0});
        return layers.back();
    }

    // Without values the layer covers the frame. Flat steps count from this layer's own corner,
    // not from that of the frame.
    void StartLayer() {
        Box box = frame;
        if (words.size() > 1) {
            box = {Whole(1), Whole(2), Whole(3), Whole(4)};
        }
        AddLayer(Layer::Kind::Picture, box).picture = Bitmap(box.width, box.height);
    }
    void StartMarker() { AddLayer(Layer::Kind::DepthMarker, {0, 0, 0, 1}).depth = Whole(1); }
    // The box of two by two pixels is centred on the given point: 10 20 gives a corner at 9, 19.
    void StartLamp() { AddLayer(Layer::Kind::Lamp, {Whole(1) - 1, Whole(2) - 1, 2, 2}); }
    void StartPoint() {
        const int width = static_cast<int>(Number(3, 1));
        AddLayer(Layer::Kind::Point, {Whole(1), Whole(2), width, static_cast<int>(Number(4, 1))});
    }
    void StartEmpty() { AddLayer(Layer::Kind::Nothing, {}); }

    // Painting needs no `layer` before it: if the last layer is missing or is no picture, one as
    // large as the frame is added. Steps behind a marker or lamp therefore start a new layer in
    // front of it.
    Layer& Top() {
        if (layers.empty() || layers.back().kind != Layer::Kind::Picture) {
            AddLayer(Layer::Kind::Picture, frame).picture = Bitmap(frame.width, frame.height);
        }
        return layers.back();
    }
    void Blend() {
        Top().blend = Whole(1);
        Top().opacity = static_cast<int>(Number(2, 255));
    }
    void Cycle() {
        Top().firstImage = Whole(1);
        Top().cycleImages = Whole(2);
    }

    // Flat things. All take pixels from the picture's left top corner, moved by `at`.

    Bitmap& Sheet() { return sheets.empty() ? Top().picture : sheets.back(); }

    // The shift is scaled by the scale around it, but not by one inside. `at 10 0` holding `scale
    // 2` puts x 3 at 16; the other way round it lands at 26.
    void At() {
        const double x = Size(1);
        const double y = Size(2);
        shiftX += x;
        shiftY += y;
        Steps(step->body);
        shiftX -= x;
        shiftY -= y;
    }

    // Nested scales multiply. The old value is put back rather than divided out, which also works
    // after a scale of 0.
    void Scale() {
        const double before = scale;
        scale *= Number(1);
        Steps(step->body);
        scale = before;
    }

    // Runs the body on a new transparent sheet as large as the current one. It is taken off the
    // stack before returning, so Sheet() then means the one below, where the caller puts the
    // result. The stack may move its sheets meanwhile, so no reference from Sheet() may be held
    // across this call.
    Bitmap PaintAside() {
        sheets.emplace_back(Sheet().Width(), Sheet().Height());
        Steps(step->body);
        Bitmap sheet = std::move(sheets.back());
        sheets.pop_back();
        return sheet;
    }
    void Group() {
        const Bitmap group = PaintAside();
        Blit(group, Sheet(), 0, 0);
    }
    void Mirror() {
        // Twice the axis keeps half pixels exact. Column c lands at twice - 1 - c: with the axis
        // at 8, column 7 goes to 8 and 0 to 15; at 7.5, column 7 stays where it is.
        const auto twice = static_cast<int>(std::lround(2 * X(1)));
        const Bitmap half = PaintAside();
        Blit(half, Sheet(), 0, 0);
        Blit(MirrorColumns(half), Sheet(), twice - half.Width(), 0);
    }
    // What is painted shows only on pixels that had the colour before.
    void Within() {
        // The colour must match exactly, alpha included. As the body paints aside, nothing it
        // paints can count as ground itself.
        const Color8 ground = Color(1);
        const Bitmap pattern = PaintAside();
        Bitmap& sheet = Sheet();
        for (int y = 0; y < sheet.Height(); y++) {
            for (int x = 0; x < sheet.Width(); x++) {
                if (sheet.Get(x, y) == ground) {
                    Put(sheet, x, y, pattern.Get(x, y));
                }
            }
        }
    }
    // Turns the whole sheet with all that is on it so far, not just the steps that follow.
    void Flip() { Sheet() = MirrorColumns(Sheet()); }

    void Fill() { FillBox(Sheet(), {0, 0, Sheet().Width(), Sheet().Height()}, Color(1)); }
    void BoxStep() { FillBox(Sheet(), ReadBox(), Color(5)); }
    void FrameStep() { DrawFrame(Sheet(), ReadBox(), Color(5)); }
    // Corner and size are rounded down separately, so a box keeps its size wherever it is moved: x
    // 1.5 with width 2.5 becomes 1 and 2.
    Box ReadBox() {
        const auto place = [](double v) { return static_cast<int>(std::floor(v)); };
        return {place(X(1)), place(Y(2)), place(Size(3)), place(Size(4))};
    }
    void Disc() { FillOval(Sheet(), X(1), Y(2), Size(3), Size(3), Color(4)); }
    void Oval() { FillOval(Sheet(), X(1), Y(2), Size(3), Size(4), Color(5)); }
    void Shape() { FillShape(Sheet(), Corners(2), Color(1)); }
    // Joins each corner to the next without closing the line; a single corner draws nothing.
    void Line() {
        const std::vector<FlatPoint> corners = Corners(2);
        for (size_t i = 1; i < corners.size(); i++) {
            DrawLine(Sheet(), corners[i - 1], corners[i], Color(1));
        }
    }
    void Bar() {  // the ends, width, colour
        DrawBar(Sheet(), {X(1), Y(2)}, {X(3), Y(4)}, Size(5), Color(6));
    }
    void Dot() {
        // At least one pixel, so dots do not vanish at scales below 1; a scale of 2.5 gives a side
        // of 2.
        const int side = std::max(1, static_cast<int>(scale));
        FillBox(
            Sheet(),
            {static_cast<int>(std::floor(X(1))), static_cast<int>(std::floor(Y(2))), side, side},
            Color(3));
    }
    double X(size_t word) { return Size(word) + shiftX; }
    double Y(size_t word) { return Size(word) + shiftY; }
    double Size(size_t word) { return Number(word) * scale; }
    // Reads pairs up to the end of the line. An x without its y fails in Number as a missing
    // value.
    std::vector<FlatPoint> Corners(size_t word) {
        std::vector<FlatPoint> corners;
        for (; word < words.size(); word += 2) {
            corners.push_back({X(word), Y(word + 1)});
        }
        return corners;
    }

    // Takes pairs of letter and colour. Keys hold for the rest of the run, across layers and
    // parts, until the same letter is set again.
    void Key() {
        for (size_t i = 1; i + 1 < words.size(); i += 2) {
            keys[words[i].at(0)] = Color(i + 1);
        }
    }
    // Only the corner follows shift and scale; each letter is one pixel. A dot leaves the pixel
    // below alone, as does a letter whose key is `none`, since Put skips alpha 0.
    void Pixels() {
        const auto left = static_cast<int>(std::floor(X(1)));
        auto y = static_cast<int>(std::floor(Y(2)));
        for (const std::string& row : step->rows) {
            int x = left;
            for (const char letter : row) {
                if (letter != '.') {
                    const auto color = keys.find(letter);
                    if (color == keys.end()) {
                        throw std::invalid_argument(std::string("no key for '") + letter + "'");
                    }
                    Put(Sheet(), x, y, color->second);
                }
                x++;
            }
            y++;
        }
    }

    void Outline() { AddOutline(Sheet(), Color(1)); }
    void Recolor() { ReplaceColor(Sheet(), Color(1), Color(2)); }
    void Erase() { FillBoxWithNothing(Sheet(), ReadBox()); }

    // Solid things

    void Solid() {
        // Starts with an empty model and puts the outer one back at the end, so a `solid` reached
        // from within another does not mix with it.
        const SolidModel outer = std::exchange(model, {});
        // The place is given within the frame, while the sheet starts at the layer's corner: x 50
        // in a layer at 40 becomes 10. `scale` has no effect here.
        const double x = Number(1) - Top().box.x + shiftX;
        const double y = Number(2) - Top().box.y + shiftY;
        const bool outlined = words.size() < 4 || words[3] != "plain";
        Steps(step->body);
        model.Paint(Sheet(), x, y, outlined ? SolidModel::Edges::Outside : SolidModel::Edges::None);
        model = outer;
    }
    void Paint() {
        const double number = Number(1);
        if (number < FirstMaterial) {  // one flat colour
            const Color8 color = ToColor(number);
            // All four tones get the same colour, so there is no difference between light and dark
            // sides.
            model.material = {color, color, color, color};
            return;
        }
        model.material = materials.at(static_cast<size_t>(number - FirstMaterial));
    }
    // Sets the new placement inside the one around it, for the body only. The material is not put
    // back, so a `paint` in the body also holds behind it.
    void Place(const Placement& placement) {
        const Placement before = model.placement;
        model.placement = placement.Inside(before);
        Steps(step->body);
        model.placement = before;
    }
    void Turn() { Place(Placement::Turn(Number(1), Number(2, 15), Number(3, 15))); }
    void Move() { Place(Placement::Move({Number(1), Number(2), Number(3, 0)})); }
    void Tilt() {  // degrees, the axis u or v, a point on it
        // Any word but u means the axis v.
        Place(Placement::Tilt(Number(1), {Number(3), Number(4), Number(5)}, words.at(2) == "u"));
    }
    Point3 ReadPoint(size_t word) { return {Number(word), Number(word + 1), Number(word + 2)}; }
    void Block() { model.AddBlock(ReadPoint(1), ReadPoint(4)); }
    // A base point, then pairs of height and radius for the rings, as Post builds them.
    void Turned() {
        std::vector<Ring> rings;
        for (size_t i = 4; i < words.size(); i += 2) {
            rings.push_back({Number(i), Number(i + 1)});
        }
        model.AddTurned(ReadPoint(1), std::move(rings));
    }
    // A turned thing with two equal rings: radius 2 and height 10 give the pairs 0, 2 and 10, 2.
    void Post() {
        const double height = Number(5);
        model.AddTurned(ReadPoint(1), {{0, Number(4)}, {height, Number(4)}});
    }
    // Radii left out take the first one, so a single value makes a ball.
    void Egg() {
        const double radius = Number(4);
        model.AddEgg(ReadPoint(1), {radius, Number(5, radius), Number(6, radius)});
    }
    void Board() {  // axis, thickness, corner, outline
        const int axis = words.at(1) == "u" ? 0 : words.at(1) == "v" ? 1 : 2;
        std::vector<SolidModel::OutlinePoint> outline;
        for (size_t i = 6; i < words.size(); i += 2) {
            outline.push_back({Number(i), Number(i + 1)});
        }
        model.AddBoard(ReadPoint(3), axis, Number(2), std::move(outline));
    }

    // Built at the first use and shared by all runs. Do looks here first, so a part with one of
    // these names cannot be called. An action that runs a body also needs its word in the reader's
    // BlockWords, or its body stays empty.
    static const std::map<std::string, Action, std::less<>>& Actions() {
        static const std::map<std::string, Action, std::less<>> actions = {
            {"if", &Run::If},
            {"repeat", &Run::Repeat},
            {"set", &Run::Set},
            {"layer", &Run::StartLayer},
            {"marker", &Run::StartMarker},
            {"lamp", &Run::StartLamp},
            {"point", &Run::StartPoint},
            {"empty", &Run::StartEmpty},
            {"blend", &Run::Blend},
            {"cycle", &Run::Cycle},
            {"at", &Run::At},
            {"group", &Run::Group},
            {"mirror", &Run::Mirror},
            {"flip", &Run::Flip},
            {"scale", &Run::Scale},
            {"bar", &Run::Bar},
            {"within", &Run::Within},
            {"fill", &Run::Fill},
            {"box", &Run::BoxStep},
            {"frame", &Run::FrameStep},
            {"disc", &Run::Disc},
            {"oval", &Run::Oval},
            {"shape", &Run::Shape},
            {"line", &Run::Line},
            {"dot", &Run::Dot},
            {"key", &Run::Key},
            {"pixels", &Run::Pixels},
            {"outline", &Run::Outline},
            {"recolor", &Run::Recolor},
            {"erase", &Run::Erase},
            {"solid", &Run::Solid},
            {"paint", &Run::Paint},
            {"turn", &Run::Turn},
            {"move", &Run::Move},
            {"tilt", &Run::Tilt},
            {"block", &Run::Block},
            {"turned", &Run::Turned},
            {"post", &Run::Post},
            {"egg", &Run::Egg},
            {"board", &Run::Board},
        };
        return actions;
    }

    // Not owned: `step` points into this script, so it must outlive the run and stay unchanged.
    const ArtScript& script;
    const Box frame;
    std::map<std::string, std::string, std::less<>> texts;
    std::vector<std::map<std::string, double, std::less<>>> scopes;
    FormulaNames names;
    std::vector<Material> materials;
    std::map<char, Color8> keys;

    const ArtStep* step = nullptr;
    std::vector<std::string> words;  // of the step, with texts filled in
    double shiftX = 0;
    double shiftY = 0;
    double scale = 1;            // of flat things; lines and rows of pixels stay as they are
    std::vector<Bitmap> sheets;  // of the groups that are being painted
    SolidModel model;
};

}  // namespace

std::vector<Layer> Artist::Draw(std::string_view picture, const Wish& wish) const {
    const auto found = script.pictures.find(picture);
    if (found == script.pictures.end()) {
        throw ArtError("there is no picture '" + std::string(picture) + "'");
    }
    // A new Run for each picture, so keys, numbers and materials do not carry over to the next.
    Run run(script, wish);
    run.Steps(found->second.body);
    // A member of a local is not moved by itself on return; without std::move all layers would be
    // copied.
    return std::move(run.layers);
}

}  // namespace heron
