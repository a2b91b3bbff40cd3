#include "framework/core/maths/vec3.h"

#include <cmath>
#include <stdexcept>

#include "framework/core/bytes/big_endian_reader.h"
#include "framework/core/bytes/big_endian_writer.h"

namespace heron {

void Vec3::Normalize() {
    if (x == 0 && y == 0 && z == 0) {
        throw std::invalid_argument("a vector without length has no direction");
    }
    *this = *this / std::sqrt(Dot(*this, *this));
}

void Vec3::Write(OutputStream& out) const {
    BigEndianWriter writer(out);
    writer.WriteFloat(x);
    writer.WriteFloat(y);
    writer.WriteFloat(z);
}

Vec3 Vec3::Read(InputStream& in) {
    BigEndianReader reader(in);
    Vec3 vector;
    vector.x = reader.ReadFloat();
    vector.y = reader.ReadFloat();
    vector.z = reader.ReadFloat();
    return vector;
}

}  // namespace heron
