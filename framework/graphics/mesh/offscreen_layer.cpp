/*
 * Records drawing commands from two sources and paints them, sorted together, into one texture.
 * RenderCamera drives a frame: it records the lasting content if that is due, lets the prepare
 * callback record the moving things, and if that reports something new, Compose sorts and paints
 * both and MoveTasks hands over the texts. Content is stored as meshes, so a frame can be composed
 * again without calling the paint callback. Live layers stand in one list sorted by their order.
 * UpdateSize settles the scale that the recordings and transforms use, so it comes before them.
 */
#include "framework/graphics/mesh/offscreen_layer.h"

#include <algorithm>
#include <bit>
#include <cmath>
#include <span>
#include <utility>

namespace heron {

namespace {

constexpr int SmallestSide = 32;
constexpr int LargestSide = 4096;

std::vector<OffscreenLayer*>& LiveLayers() {
    static std::vector<OffscreenLayer*> layers;
    return layers;
}

// Ends a painting on every way out.
class Painting {
  public:
    Painting(Graphics& graphics, int scale, bool keep) : g(graphics) {
        g.BeginPaint(keep);
        // The font scale is a percentage: a scale of 2 gives 200.
        g.SetFontScale(static_cast<float>(scale) * 100);
    }
    ~Painting() { g.EndPaint(); }
    Painting(const Painting&) = delete;
    Painting& operator=(const Painting&) = delete;

  private:
    Graphics& g;
};

// Rounds up to a power of two: 100 gives 128. The lower bound is applied before the cast, so zero
// and negative sizes give 32 instead of a huge unsigned number.
int Side(int wanted) {
    return static_cast<int>(std::bit_ceil(static_cast<uint32_t>(std::max(wanted, SmallestSide))));
}

// A pixel of several samples is painted as a square of pixels, so many on each side. They are mixed
// when the picture is drawn.
int SamplesAlong(int samples) {
    // The root is cut to a whole number, so 4 samples and 8 samples both give 2 along a side, and
    // 0 gives 1.
    return static_cast<int>(std::sqrt(std::max(samples, 1)));
}

// Stores y and z negated, because the target counts y upwards. The picture's height is added
// later, when the matrix is used.
engine::Matrix4x4 Place(float x, float y, float z, float sx, float sy) {
    engine::Matrix4x4 matrix;
    matrix.m[0] = sx;
    matrix.m[5] = sy;
    matrix.m[12] = x;
    matrix.m[13] = -y;
    matrix.m[14] = -z;
    return matrix;
}

}  // namespace

OffscreenLayer::OffscreenLayer(Prepare prepareCallback, Paint paintCallback,
                               std::function<Size()> sizeCallback, int layerOrder, int wantedScale)
    : prepare(std::move(prepareCallback)),
      paint(std::move(paintCallback)),
      getSize(std::move(sizeCallback)),
      order(layerOrder),
      requestedScale(std::max(wantedScale, 1)),
      image(Image::CreateBlank(1, 1, engine::Texture::FormatAlpha)),
      moving(std::make_unique<Graphics>(*image, Graphics::Road::Collect)),
      content(std::make_unique<Graphics>(*image, Graphics::Road::Collect)) {
    // Side gives at least 32, so this call replaces the one-pixel picture. It runs before the
    // layer enters the list: if the size callback throws, no pointer to a dead layer stays behind.
    UpdateSize();
    std::vector<OffscreenLayer*>& layers = LiveLayers();
    // Goes before the first layer with a higher order, so layers of equal order keep the order of
    // their creation.
    const auto place = std::find_if(layers.begin(), layers.end(), [&](const OffscreenLayer* other) {
        return other->order > order;
    });
    layers.insert(place, this);
}

OffscreenLayer::~OffscreenLayer() {
    std::erase(LiveLayers(), this);
}

void OffscreenLayer::RenderAll() {
    // Goes by index, since a callback may create a layer, and the growing list would invalidate
    // iterators.
    for (size_t i = 0; i < LiveLayers().size(); ++i) {
        LiveLayers()[i]->RenderCamera();
    }
}

void OffscreenLayer::RequestRepaints() {
    for (OffscreenLayer* layer : LiveLayers()) {
        layer->repaintRequested = true;
    }
}

void OffscreenLayer::RenderCamera() {
    const auto contentHas = [&](bool (DrawTarget::*state)() const) {
        return std::ranges::any_of(content->GetMeshes(),
                                   [&](const auto& mesh) { return (*mesh.*state)(); });
    };
    // Invalid materials need the paint callback again. For a mere rebuild it is enough to open and
    // close a painting that keeps what is there.
    if (!wasPainted || contentHas(&DrawTarget::HasInvalidMaterial)) {
        PaintOnce();
    } else if (contentHas(&DrawTarget::NeedsRebuild)) {
        Refresh(nullptr);
    }
    bool isNew = true;
    {
        // The inner block ends the painting before Compose reads the meshes. Without a prepare
        // callback, every frame counts as new.
        const Painting painting(*moving, scale, false);
        isNew = !prepare || prepare(*moving, *this);
    }
    // Cleared only after prepare has run, so that the callback can see the request, and cleared
    // even if it returned false.
    repaintRequested = false;
    if (isNew) {
        Compose();
        MoveTasks();
    }
}

void OffscreenLayer::UpdateSize() {
    Size size = getSize();
    const int along = SamplesAlong(size.samples);
    size.filter = along > 1 ? std::max(size.filter, 1) : size.filter;
    const int before = std::exchange(scale, requestedScale * along);
    // For 1500 x 800 with a requested scale of 2 and 4 samples, the scale starts at 4 and falls to
    // 2, as 4500 is still over 4096 and 3000 is not. The sides become 4096 and 2048, the display
    // size 2048 x 1024. It stops at 1, even if a side is still too long.
    while (scale > 1 && std::max(size.width, size.height) * scale > LargestSide) {
        --scale;
    }
    // Content recorded at another scale no longer fits, so the next RenderCamera records it again.
    wasPainted = wasPainted && scale == before;
    const int width = Side(size.width * scale);
    const int height = Side(size.height * scale);
    if (width != image->GetWidth() || height != image->GetHeight() ||
        size.format != image->GetTexture()->format) {
        image->SetTexture(engine::Texture::Create(width, height, size.format, size.filter));
        clearColor = 0;
        repaintRequested = true;
    }
    image->SetDisplaySize(width / scale, height / scale);
    image->SetFilter(size.filter);
}

void OffscreenLayer::PaintOnce() {
    // Set even without a paint callback, or RenderCamera would come here every frame. It is set
    // before the callback, so that a change of scale made in there can still reset it.
    wasPainted = true;
    const Painting painting(*content, scale, false);
    if (paint) {
        paint(*content, *this);
    }
    repaintRequested = true;
}

void OffscreenLayer::Refresh(const Paint& addition) {
    const Painting painting(*content, scale, true);
    if (addition) {
        addition(*content, *this);
    }
}

void OffscreenLayer::PaintPart(size_t number, const Paint& part) {
    const Painting painting(*content, scale, true);
    // Makes the meshes in order, so that part number i stands at index i, where Compose looks up
    // its transform. The loop ends with the wanted part as the current one.
    for (size_t i = 1; i <= number; ++i) {
        content->SetMeshLayer(i);
        content->GetMesh();  // makes those that are missing
    }
    content->GetMesh().Clear();
    part(*content, *this);
    content->SetMeshLayer(0);
    repaintRequested = true;
}

void OffscreenLayer::SetTransform(float x, float y, float z, float sx, float sy) {
    const auto pixels = static_cast<float>(scale);
    // Replaces the whole list, so part transforms set earlier are lost: call this before
    // SetPartTransform. Offsets are turned into pixels, z is not.
    contentTransforms = {Place(x * pixels, y * pixels, z, sx, sy)};
}

void OffscreenLayer::SetPartTransform(size_t number, float x, float y, float z, float sx,
                                      float sy) {
    const auto pixels = static_cast<float>(scale);
    const engine::Matrix4x4 first = contentTransforms.front();
    // Parts skipped over get a copy of the first transform: setting number 3 in a list of one also
    // fills 1 and 2.
    contentTransforms.resize(std::max(contentTransforms.size(), number + 1), first);
    contentTransforms[number] = Place(x * pixels, y * pixels, z, sx, sy);
}

void OffscreenLayer::SetLayerTransform(float x, float y, float z, float sx, float sy) {
    const auto pixels = static_cast<float>(scale);
    movingTransform = Place(x * pixels, y * pixels, z, sx, sy);
}

void OffscreenLayer::SetClearColor(Argb color) {
    clearColor = color;
    repaintRequested = true;
}

engine::Matrix4x4 OffscreenLayer::MovingPlace() const {
    engine::Matrix4x4 place = movingTransform;
    // Turns the negated y into a distance from the other end: with a height of 256, a y of 10
    // becomes 246.
    place.m[13] += static_cast<float>(image->GetHeight());
    place.m[14] += static_cast<float>(moving->GetDepthBase());
    return place;
}

void OffscreenLayer::DrawNow(const Paint& addition) {
    {
        const Painting painting(*moving, scale, false);
        addition(*moving, *this);
    }
    engine::Device& device = engine::Device::Get();
    device.Begin(image->EditTexture());
    device.SetClip(0, 0, image->GetWidth(), image->GetHeight());
    moving->GetMesh().Render(MovingPlace());
    moving->GetMesh().Clear();
}

void OffscreenLayer::Compose() {
    const auto height = static_cast<float>(image->GetHeight());
    // A copy, as adding the height to the member would move the content further each frame.
    std::vector<engine::Matrix4x4> contentPlaces = contentTransforms;
    for (engine::Matrix4x4& place : contentPlaces) {
        place.m[13] += height;
    }
    const engine::Matrix4x4 movingPlace = MovingPlace();

    parts.clear();
    const auto add = [&](const Graphics& source, std::span<const engine::Matrix4x4> places) {
        for (size_t i = 0; i < source.GetMeshes().size(); ++i) {
            const engine::Matrix4x4& place = places[i < places.size() ? i : 0];
            for (const DrawTarget::DrawEntry& entry : source.GetMeshes()[i]->GetEntries()) {
                // Keeps a pointer to a local matrix, so the entries in parts may be drawn only
                // until Compose returns.
                parts.push_back({entry, &place, parts.size()});
            }
        }
    };
    add(*moving, {&movingPlace, 1});
    add(*content, contentPlaces);
    // std::sort does not keep the order of equals, so the running number decides. Moving things
    // were added first and come before content with the same key.
    std::sort(parts.begin(), parts.end(), [](const Part& a, const Part& b) {
        return a.entry.sortKey != b.entry.sortKey ? a.entry.sortKey < b.entry.sortKey
                                                  : a.number < b.number;
    });

    image->Fill(clearColor);
    engine::Device& device = engine::Device::Get();
    device.Begin(image->EditTexture());
    device.SetClip(0, 0, image->GetWidth(), image->GetHeight());
    device.BeginDepth();
    int lastKey = parts.empty() ? 0 : parts[0].entry.layerKey;
    for (const Part& part : parts) {
        // A new layer key starts with empty depth, so its things cover earlier layers however near
        // those were.
        if (part.entry.layerKey != lastKey) {
            device.ClearDepth();
            lastKey = part.entry.layerKey;
        }
        DrawTarget::RenderEntry(part.entry, *part.transform);
    }
    device.EndDepth();
    image->SetTransparency(image->GetTexture()->HasAlpha() ? Transparency::Soft
                                                           : Transparency::Opaque);
}

// Texts and touch areas go where the things went with which they were drawn.
void OffscreenLayer::MoveTasks() {
    moving->GetTasks().MovePositions([&](FloatPoint& position) {
        // Place stored y negated, hence the minus below. At scale 2, SetLayerTransform(10, 5, 0,
        // 2, 2) moves the position (3, 4) to (26, 18).
        position.x = position.x * movingTransform.m[0] + movingTransform.m[12];
        position.y = position.y * movingTransform.m[5] - movingTransform.m[13];
    });
    std::swap(image->GetTasks(), moving->GetTasks());
}

void OffscreenLayer::RenderToImage(Image& target, const Paint& paint) {
    // One sample and the default scale of 1 keep layer and target pixels equal. The layer may be
    // larger, 512 x 256 for 300 x 200, so only the target's rectangle is copied back.
    const auto size = [&] {
        return Size{.width = target.GetWidth(), .height = target.GetHeight(), .samples = 1};
    };
    const auto prepareOnce = [&](Graphics& g, OffscreenLayer& layer) {
        paint(g, layer);
        return true;
    };
    OffscreenLayer layer(prepareOnce, nullptr, size);
    layer.RenderCamera();
    target.SetPixels(0, 0, target.GetWidth(), target.GetHeight(),
                     layer.image->GetPixels(0, 0, target.GetWidth(), target.GetHeight()));
    std::swap(target.GetTasks(), layer.image->GetTasks());
}

}  // namespace heron
