#include "graphics/drivers/postscript/prolog.h"

namespace korvelt {
namespace {

constexpr std::string_view dictionary = R"(save/Gp$Ps exch def/Gp$Sta{Gp$Dict begin}def
/Gp$Dict 52 dict def Gp$Dict begin/Gp$End{end}def
/PgSta{/gpag save def 20 )";

constexpr std::string_view textAndPaths = R"(translate -90 rotate
0.24 dup scale}def/PgEnd{gpag restore showpage}def
/ISO-Latin-1 [ 32 {/.notdef} repeat
/space /exclam /quotedbl /numbersign /dollar /percent /ampersand
/quoteright /parenleft /parenright /asterisk /plus /comma /minus
/period /slash /zero /one /two /three /four /five /six /seven /eight
/nine /colon /semicolon /less /equal /greater /question /at /A /B /C /D
/E /F /G /H /I /J /K /L /M /N /O /P /Q /R /S /T /U /V /W /X /Y /Z
/bracketleft /backslash /bracketright /asciicircum /underscore
/quoteleft /a /b /c /d /e /f /g /h /i /j /k /l /m /n /o /p /q  /r /s /t
/u /v /w /x /y /z /braceleft /bar /braceright /asciitilde /.notdef
/dotlessi /dieresis /ring /grave /acute /circumflex /tilde /macron
/breve /dotaccent /cedilla 21 {/.notdef} repeat
/space /exclamdown /cent /sterling /currency /yen /brokenbar /section
/dieresis /copyright /ordfeminine /guillemotleft /logicalnot /hyphen
/registered /macron /degree /plusminus /twosuperior /threesuperior
/acute /mu /paragraph /bullet /cedilla /onesuperior /ordmasculine
/guillemotright /onequarter /onehalf /threequarters /questiondown
/Agrave /Aacute /Acircumflex /Atilde /Adieresis /Aring /AE /Ccedilla
/Egrave /Eacute /Ecircumflex /Edieresis /Igrave /Iacute /Icircumflex
/Idieresis /Eth /Ntilde /Ograve /Oacute /Ocircumflex /Otilde /Odieresis
/multiply /Oslash /Ugrave /Uacute /Ucircumflex /Udieresis /Yacute /Thorn
/germandbls /agrave /aacute /acircumflex /atilde /adieresis /aring /ae
/ccedilla /egrave /eacute /ecircumflex /edieresis /igrave /iacute
/icircumflex /idieresis /eth /ntilde /ograve /oacute /ocircumflex /otilde
/odieresis /divide /oslash /ugrave /uacute /ucircumflex /udieresis /yacute
/thorn /ydieresis ] def
/Fdict 20 dict def/FdB{Fdict begin}def Fdict/Gfont 20 array put
/Sfont{FdB Gfont exch get findfont exch makefont setfont end}def
/Cfont{FdB/fnum exch def/nnam exch def/bfd exch findfont
def/nfd bfd maxlength dict def bfd{exch dup/FID ne{dup/Encoding
eq{exch dup length array copy nfd 3 1 roll put}{exch nfd 3 1 roll put}
ifelse}{pop pop}ifelse}forall nfd/FontName nnam put Gfont fnum nnam put
nfd/Encoding ISO-Latin-1 put nnam nfd definefont pop end}def
/MfO{FdB Gfont exch get findfont/bfd exch def/fnum exch def/nnam exch def
Gfont fnum nnam put/dlen bfd maxlength 1 add def bfd dup/UniqueID known
{/UniqueID get 1 add}{pop/dlen dlen 1 add def 1}ifelse/uniqid exch def
/nfd dlen dict def bfd{exch dup/FID ne{exch nfd 3 1 roll put}{pop pop}
ifelse}forall nfd/FontName nnam put nfd/PaintType 2 put nfd
/StrokeWidth 50 put nfd/UniqueID uniqid put nnam nfd definefont pop end}def
/NxtP{currentpoint /ynxt exch def /xnxt exch def grestore}def
/GtX{moveto gsave rotate show NxtP}def
/GaX{moveto gsave rotate 0 exch ashow NxtP}def
/Gtx2{gsave rotate xnxt ynxt moveto rotate show NxtP}def
/Gax2{gsave rotate xnxt ynxt moveto rotate 0 exch ashow NxtP}def
/GtxJ{moveto /XjF exch def gsave rotate dup stringwidth pop XjF mul
neg 0 rmoveto show grestore}def
/GaxJ{moveto /XjF exch def /XoF exch def gsave rotate dup stringwidth
pop XoF add XjF mul neg 0 rmoveto 0 exch ashow grestore}def
/SlW{setlinewidth}def/SlC{setlinecap}def/SmL{setmiterlimit}def
)";

constexpr std::string_view linesAndMarkers = R"(/SlJ{setlinejoin}def/Lt1{[] 0 setdash}def
/Ldef{/siz exch def/wid currentlinewidth siz 4 div 2 copy gt{exch}if pop def
dup 3 eq{[wid dup siz exch sub]}{dup 4 eq{[siz]}
{dup 5 eq{[siz dup wid sub 0.5 mul dup wid exch]}
{dup 7 eq{[siz dup wid 2 mul sub 3 div dup wid exch 2 copy]}
{dup 8 eq{[siz 0.5 mul dup dup 0.5 mul exch dup 1.5 mul]}
{[siz 1.5 mul siz 0.5 mul]}
ifelse}ifelse}ifelse}ifelse}ifelse 0 setdash pop}def
/GpS{newpath moveto}def
/GpV{{rlineto}repeat 1 eq{stroke}if}def
/GpP{{rlineto}repeat 1 eq{closepath eofill}if}def
/GpR{rmoveto{rlineto}repeat 1 eq{stroke}if}def
/Gp2{{rmoveto 0 0 rlineto}repeat stroke}def
/GpE{stroke}def
/GcA{1 eq{newpath}if 0 eq{arc}{arcn}ifelse}def
/Mark{gsave [] 0 setdash
translate 2 div dup scale 0.2 SlW newpath
 dup 0 eq{1 SlC 2.0 SlW 0 0 moveto 0 0 rlineto}
{dup 1 eq{ 0 2 moveto 2 -2 -2 -2 2{lineto}repeat closepath}
{dup 2 eq{ 0 -2 moveto -2 2 2 2 2{lineto}repeat closepath}
{dup 3 eq{ 0 -2 0 2 -2 0 2 0 2{moveto lineto}repeat}
{dup 4 eq{-2 -2 2 2 -2 2 2 -2 2{moveto lineto}repeat}
{dup 5 eq{-2 -2 moveto -2 2 2 2 2 -2 3{lineto}repeat closepath}
{dup 6 eq{-2 0 moveto 0 2 2 0 0 -2 3{lineto}repeat closepath}
{dup 7 eq{-1 -2 moveto -2 -1 -2 1 -1 2 1 2 2 1 2 -1 1 -2 7
{lineto}repeat closepath}
{0 -2 0 2 -2 0 2 0 -2 -2 2 2 -2 2 2 -2 4{moveto lineto}repeat}
ifelse}ifelse}ifelse}ifelse}ifelse}ifelse}ifelse}ifelse pop
stroke grestore}def
/Pdict 32 dict def/PdB{Pdict begin}def
/ClP{closepath gsave eoclip PdB}def Pdict begin
/PxR 300 150 div def
/Ppat [<77afddaf77ffddff><0777777707fffdff><efd7bb6dbbd7effe>
<70afdfaf70777777><f7f7c1dd1cddc1f7><e3ddbe7f7f7fbedd><e7dbbd7ee7dbbd7e>
<77bbddeeeeddbb77><e0eeeeee0eeeeeee><007f7f7f00f7f7f7><eef5fbf7efdfbf5f>
<77afdfeff7fbfdfa><8850225088002200><f8888888f8000200><1028449244281001>
<8f5020508f888888><08083e22e3223e08><1c22418080804122><1824428118244281>
<8844221111224488><1f111111f1111111><ff808080ff080808><110a0408102040a0>
<8850201008040205><0000000000000000><ffffffffffffffff>] def
/PmX [8 0 0 1 0 0] def/UmX/ImX/SmX 3{matrix def}repeat
)";

constexpr std::string_view colourPatterns = R"(/Urp [15{1024 string}repeat]def/Upl 5 array def
/rpat/gpat/bpat 3{1024 string def}repeat
/GiM{true 3 colorimage}def
/ncr/ncg/ncb 3{1 def}repeat/lsr/lsg/lsb 3{0 def}repeat
/UnP{/org exch def/ind 0 def/iin 0 def nx{bpat ind gpat ind rpat ind
ncr 1 eq{org iin get/iin iin 1 add def dup 128 gt
{127 and/ncr exch def}{1 bitshift dup 128 gt{1 add}if/lsr exch def}
ifelse}{/ncr ncr 1 sub def}ifelse lsr put
ncg 1 eq{org iin get/iin iin 1 add def dup 128 gt
{127 and/ncg exch def}{1 bitshift dup 128 gt{1 add}if/lsg exch def}
ifelse}{/ncg ncg 1 sub def}ifelse lsg put
ncb 1 eq{org iin get/iin iin 1 add def dup 128 gt
{127 and/ncb exch def}{1 bitshift dup 128 gt{1 add}if/lsb exch def}
ifelse}{/ncb ncb 1 sub def}ifelse lsb put
/ind ind 1 add def}repeat}def end
/Fpdf{/ny exch def/ind exch def/idg exch def/idr exch def
PmX 3 ny put translate 8 PxR mul ny PxR mul scale{8 ny 1 PmX
Ppat idr get Ppat idg get
Ppat ind get GiM 1 0 translate}repeat end grestore}def
/Fudf{/ny exch def/nx exch def/ind exch def UmX 0 nx put UmX 3 ny neg put
translate nx PxR mul ny PxR mul scale/LeN Upl ind get def
/PbT 10/PgT 5/PrT 0 3{ind add Urp exch get 0 LeN getinterval def}repeat
{nx ny 8 UmX PrT PgT PbT GiM 1 0 translate}repeat end grestore}def
/UdP{PdB/nx exch def UnP/ind exch def 10 bpat 5 gpat 0 rpat
3{0 nx getinterval exch ind add Urp exch get cvs pop}repeat
Upl ind nx put end}def
/PxS{/PwS save def PdB}def/PxE{end PwS restore}def
/PsS{PxS SmX currentmatrix pop}def
/PxW{/nx exch def UnP translate ImX 0 nx put
nx PxR mul PxR scale nx 1 8 ImX rpat gpat bpat GiM SmX setmatrix}def
/PhP{UnP nx 1 8 ImX rpat gpat bpat GiM 0 -1 translate}def
/PhS{PxS/nx exch def translate scale ImX 0 nx put}def
end
Gp$Sta
%%EndProlog
)";

constexpr std::string_view greyPatterns =
    R"(/Urp [5{1024 string}repeat]def/Upl 5 array def/rpat 1024 string def
/GiM{image}def
/UnP{/ind 0 def{dup 128 gt{127 and{rpat ind lst put/ind ind 1 add def}
repeat}{1 bitshift dup 128 gt{1 add}if/lst exch def rpat ind lst put
/ind ind 1 add def}ifelse}forall}def end
/Fpdf{/ny exch def/ind exch def
PmX 3 ny put translate 8 PxR mul ny PxR mul scale{8 ny 1 PmX
Ppat ind get GiM 1 0 translate}repeat end grestore}def
/Fudf{/ny exch def/nx exch def/ind exch def UmX 0 nx put UmX 3 ny neg put
translate nx PxR mul ny PxR mul scale/PrT Urp ind get 0 Upl ind get
getinterval def{nx ny 8 UmX PrT GiM 1 0 translate}repeat end grestore}def
/UdP{PdB/nx exch def UnP/ind exch def
rpat 0 nx getinterval Urp ind get cvs pop Upl ind nx put end}def
/PxS{/PwS save def PdB}def/PxE{end PwS restore}def
/PsS{PxS SmX currentmatrix pop}def
/PxW{/nx exch def UnP translate ImX 0 nx put
nx PxR mul PxR scale nx 1 8 ImX rpat GiM SmX setmatrix}def
/PhP{UnP nx 1 8 ImX rpat GiM 0 -1 translate}def
/PhS{PxS/nx exch def translate scale ImX 0 nx put}def
end
Gp$Sta
%%EndProlog
)";

}  // namespace

std::string postScriptProlog(int across, bool colour) {
  std::string prolog(dictionary);
  prolog += std::to_string(across) + ' ';
  prolog += textAndPaths;
  prolog += colour ? "/RGB{setrgbcolor}def\n" : "/Gv{setgray}def\n";
  prolog += linesAndMarkers;
  prolog += colour ? colourPatterns : greyPatterns;
  return prolog;
}

}  // namespace korvelt
