#include "framework/graphics/text_source.h"

namespace heron {

TextSource& TextSource::Get() {
    static TextSource source;
    return source;
}

}  // namespace heron
