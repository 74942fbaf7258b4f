// Long names for this folder's namespaces. They are aliases of the short names, which everybody uses.
// Never write `using namespace KelvraCore`: that would make "Util" ambiguous.
#pragma once

namespace Util {}
namespace BrandColor {}
namespace CommunicateWithS3 {}

namespace KelvraCore::Util {
namespace Util = ::Util;
namespace BrandColor = ::BrandColor;
namespace CommunicateWithS3 = ::CommunicateWithS3;
}  // namespace KelvraCore::Util
