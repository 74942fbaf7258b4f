// Whether anybody can have an account. A web site without services says "hasAccounts": false in its deployment file:
// there each child is a guest, whose work stays on the device.
#pragma once

namespace Accounts {

bool& Exist();  // read at the first use

}  // namespace Accounts
