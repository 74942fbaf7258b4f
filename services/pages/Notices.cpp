// What everybody may read. It says what is true of these services.
#include "services/pages/PageList.h"

namespace Services {

Html ForTeachers() {
  return R"(<p>Lovely that you look in! These services answer on this one computer only, so there are no pages for classes
here: the only class is that of the demo, which <code>./run --demo</code> opens. Children can still practise as guests, or
with a family's account.</p>)";
}

Html ShowTeachers(Visit&) { return Fill(R"(<div class="card narrow">{}</div>)", ForTeachers()); }

Html ShowOtherAccounts(Visit&) {
  return R"(<div class="card narrow">
<p>Other accounts can't open Kelvra here: these services answer on this computer only, and know no others.</p>
<p>Go back to the app and choose your e-mail address and a password instead. Any address will do. No mail is sent.</p></div>)";
}

Html ShowTerms(Visit&) {
  return R"(<div class="card text">
<p>Kelvra runs on this computer, and so do its services. Nobody sells them to you, and nothing is to be paid.</p>
<h2>What you can count on</h2>
<ul><li>You may use Kelvra for your family, for as long as you like.</li>
<li>All accounts and all work belong to you. You can change and delete them on these pages.</li></ul>
<h2>What nobody promises</h2>
<ul><li>Nobody keeps a second copy. If this computer is lost, the work is lost with it. To keep it safe, copy
<code>~/.local/share/kelvra*</code> and <code>~/.config/kelvra</code>.</li>
<li>A question may have a fault, and a level may not fit. You know your child best.</li></ul>
<h2>Where to write</h2>
<p>To whoever installed Kelvra on this computer. There is no company behind these services that could answer.</p></div>)";
}

Html ShowPrivacy(Visit&) {
  return R"(<div class="card text">
<p>All that Kelvra knows about your family is on this computer. These services send nothing anywhere, and only this
computer can reach them.</p>
<h2>What is kept</h2>
<ul><li><b>About you:</b> your name and your e-mail address. No mail is ever sent there.</li>
<li><b>About your child:</b> first and last name, date of birth, user name and curriculum, and the class if there is one.</li>
<li><b>The work:</b> each answer and the time it took, stars, badges, rewards, and the settings of the app.</li>
<li><b>Reports of faults:</b> your words and a picture of the page. Nobody reads them yet.</li></ul>
<p>Passwords and PINs are kept so that nobody can read them.</p>
<h2>Who can see it</h2>
<ul><li>You, on these pages, after signing in.</li>
<li>The children of your family, and those of your child's class: first names and the first letter of last names, stars,
badges, records, and news of each day, such as a new badge. You can close these pages to the class under “Details”.</li>
<li>Whoever can open your files on this computer.</li></ul>
<h2>How long</h2>
<p>Until you delete it: a child's account under “Details”, your own under “Your account”. The apps keep a copy of
their own in their data folders, <code>kelvramaths</code> and the others.</p>
<h2>Cookies</h2>
<p>One, which says that you are signed in. It ends when you close the browser, or after half an hour without a click.</p>
<h2>Where to write</h2>
<p>To whoever installed Kelvra on this computer. Nobody else has your data.</p></div>)";
}

}  // namespace Services
