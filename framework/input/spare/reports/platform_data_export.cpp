#include "framework/input/spare/reports/platform_data_export.h"

#include "framework/core/bytes/byte_writer.h"
#include "framework/core/program/debug_log.h"
#include "framework/core/program/framework_config.h"
#include "framework/core/text/culture.h"
#include "framework/data/codec/binary_serializer.h"
#include "framework/data/codec/secure_text.h"
#include "framework/input/online/online_service.h"
#include "platform/bridge/platform_service.h"

namespace heron {

PlatformDataExport::PlatformDataExport() : isJapan(Culture::Current().region == "JP") {}

void PlatformDataExport::Export(Kind kind, int64_t stamp) {
    if (!CanExport()) {
        return;
    }
    try {
        if (OnlineService* const service = OnlineService::Instance()) {
            service->RaiseRequestLevel(true);
        }
        PlatformService::SendPlatformText(SecureText::Encode(Build(kind, stamp)));
    } catch (const std::exception& error) {
        DebugLog::Log(error.what(), "PlatformDataExport");
    }
}

Bytes PlatformDataExport::Build(Kind kind, int64_t stamp) const {
    ByteWriter out;
    BinarySerializer::WriteInt32(out, FrameworkConfig::appId);
    BinarySerializer::WriteInt64(out, stamp);
    if (kind == Kind::WithLists) {
        const std::vector<std::vector<int64_t>> lists = ExportLists();
        BinarySerializer::WriteInt32(out, static_cast<int32_t>(lists.size()));
        for (const std::vector<int64_t>& list : lists) {
            BinarySerializer::WriteInt32(out, static_cast<int32_t>(list.size()));
            for (const int64_t number : list) {
                BinarySerializer::WriteInt64(out, number);
            }
        }
    }
    return std::move(out).ToArray();
}

}  // namespace heron
